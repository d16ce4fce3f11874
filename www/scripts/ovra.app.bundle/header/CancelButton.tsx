import { Icons } from '../common/icons/Icons';
import type { OwnedItemProps } from './OwnedItemProps';
import { ToolbarItem } from './ToolbarItem';

/** Ends what the page is doing, without a result. */
export const CancelButton = ({ onTap, ...others }: OwnedItemProps) => (
  <ToolbarItem {...others} icon={Icons.cancel} title={KZ._('Cancel')} onTap={() => onTap?.()} />
);
