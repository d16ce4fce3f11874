import { Icons } from '../common/icons/Icons';
import type { OwnedItemProps } from './OwnedItemProps';
import { ToolbarItem } from './ToolbarItem';

/** Asks nothing itself: owners confirm before they delete. */
export const DeleteButton = ({ onTap, ...others }: OwnedItemProps) => (
  <ToolbarItem {...others} icon={Icons.delete} title={KZ._('Delete')} onTap={() => onTap?.()} />
);
