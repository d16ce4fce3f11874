/*
 * Puts a title on the list toolbar and passes the props on.
 */
import { ListToolbar, type ListToolbarProps } from '../../header/ListToolbar';

export const AudioDevicesToolbar = (props: ListToolbarProps) => (
  <ListToolbar title={KZ._('Audio Devices')} {...props} />
);
