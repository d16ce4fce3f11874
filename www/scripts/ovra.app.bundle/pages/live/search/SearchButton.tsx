import { Icons } from '../../../common/icons/Icons';
import type { OwnedItemProps } from '../../../header/OwnedItemProps';
import { ToolbarItem } from '../../../header/ToolbarItem';

/** Searches what the live page shows. */
export const SearchButton = (props: OwnedItemProps) => (
  <ToolbarItem {...props} icon={Icons.search} title={KZ._('Search')} disabled />
);
