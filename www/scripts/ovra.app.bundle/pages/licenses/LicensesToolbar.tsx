/*
 * Gives the shared list toolbar a title and a back button, which props may replace.
 */
import { BackButton } from '../../header/BackButton';
import { ListToolbar, type ListToolbarProps } from '../../header/ListToolbar';

export const LicensesToolbar = (props: ListToolbarProps) => (
  <ListToolbar title={KZ._('Open Source Software')} left={[<BackButton key="back" />]} {...props} />
);
