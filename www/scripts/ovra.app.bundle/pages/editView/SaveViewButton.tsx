/*
 * Draws the toolbar button for saving; its icon and title come after the given props and win over
 * them.
 */
import { Icons } from '../../common/icons/Icons';
import { ToolbarItem, type ToolbarItemProps } from '../../header/ToolbarItem';

type SaveViewButtonProps = Pick<ToolbarItemProps, 'className' | 'displayTitle' | 'disabled' | 'onTap'>;

export const SaveViewButton = (props: SaveViewButtonProps) => (
  <ToolbarItem {...props} icon={Icons.save} title={KZ._('Save View')} />
);
