/*
 * Draws the title and back button; props of the caller come last and override both.
 */
import { BackButton } from '../../header/BackButton';
import { ListToolbar, type ListToolbarProps } from '../../header/ListToolbar';

export const SearchCamerasToolbar = (props: ListToolbarProps) => (
  <ListToolbar title={KZ._('Select Camera')} left={[<BackButton key="back" />]} {...props} />
);
