import Icons from '../common/icons/Icons';
import type { OwnedItemProps } from './OwnedItemProps';
import { ToolbarItem } from './ToolbarItem';

/** Leads to the page before. */
export const BackButton = (props: OwnedItemProps) => (
  <ToolbarItem {...props} icon={Icons.back} title={KZ._('Back')} />
);
