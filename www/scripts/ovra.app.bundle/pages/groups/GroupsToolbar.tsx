/*
 * Gives the shared list toolbar a translated title, which props may override.
 */
import { ListToolbar, type ListToolbarProps } from '../../header/ListToolbar';

export const GroupsToolbar = (props: ListToolbarProps) => <ListToolbar title={KZ._('Groups')} {...props} />;
