/*
 * Gives the shared list toolbar the translated title of the soft triggers page and passes its
 * props on.
 */
import { ListToolbar, type ListToolbarProps } from '../../header/ListToolbar';

export const SoftTriggersToolbar = (props: ListToolbarProps) => (
  <ListToolbar title={KZ._('Soft Triggers')} {...props} />
);
