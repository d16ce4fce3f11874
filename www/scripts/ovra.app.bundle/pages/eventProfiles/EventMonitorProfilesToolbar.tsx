/*
 * Titles the list toolbar of the profiles page.
 */
import { ListToolbar, type ListToolbarProps } from '../../header/ListToolbar';

export const EventMonitorProfilesToolbar = (props: ListToolbarProps) => (
  <ListToolbar title={KZ._('Profiles')} {...props} />
);
