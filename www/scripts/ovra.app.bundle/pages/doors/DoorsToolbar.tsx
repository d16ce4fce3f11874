/*
 * Gives the list toolbar its title; a title among the props would win, as they are spread after
 * it.
 */
import { ListToolbar, type ListToolbarProps } from '../../header/ListToolbar';

export const DoorsToolbar = (props: ListToolbarProps) => <ListToolbar title={KZ._('Doors')} {...props} />;
