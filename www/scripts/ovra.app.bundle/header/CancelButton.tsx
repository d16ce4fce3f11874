import Icons from '../common/icons/Icons';
import type { OwnedItemProps } from './OwnedItemProps';
import { ToolbarItem } from './ToolbarItem';

/** Ends what the page is doing, without a result. */
export const CancelButton = (props: OwnedItemProps) => (
  <ToolbarItem {...props} icon={Icons.cancel} title={KZ._('Cancel')} />
);
