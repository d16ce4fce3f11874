/*
 * Heads the list of displays; the given props come last and override title or buttons.
 */
import { BackButton } from '../../header/BackButton';
import { ListToolbar, type ListToolbarProps } from '../../header/ListToolbar';

export const VideoPushTargetsToolbar = (props: ListToolbarProps) => (
  <ListToolbar title={KZ._('VideoPush Send')} left={[<BackButton key="back" />]} {...props} />
);
