import Icons from '../common/icons/Icons';
import type { OwnedItemProps } from './OwnedItemProps';
import { ToolbarItem } from './ToolbarItem';

/** Opens the navigation drawer. */
export const MenuButton = (props: OwnedItemProps) => (
  <ToolbarItem {...props} icon={Icons.contextMenu} title={KZ._('Menu')} />
);
