/*
 * Gives the cameras page its toolbar, titled unless props say otherwise.
 */
import { ListToolbar, type ListToolbarProps } from '../../header/ListToolbar';

export const CamerasToolbar = (props: ListToolbarProps) => <ListToolbar title={KZ._('Cameras')} {...props} />;
