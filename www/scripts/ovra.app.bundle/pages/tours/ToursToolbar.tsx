/*
 * Puts the title "Tours" on the toolbar shared by lists.
 */
import { ListToolbar, type ListToolbarProps } from '../../header/ListToolbar';

export const ToursToolbar = (props: ListToolbarProps) => <ListToolbar title={KZ._('Tours')} {...props} />;
