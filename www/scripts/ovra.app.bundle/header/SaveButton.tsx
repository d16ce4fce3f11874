import Icons from '../common/icons/Icons';
import type { OwnedItemProps } from './OwnedItemProps';
import { ToolbarItem } from './ToolbarItem';

export type SaveButtonProps = OwnedItemProps & { disabled?: boolean };

export const SaveButton = (props: SaveButtonProps) => (
  <ToolbarItem {...props} icon={Icons.save} title={KZ._('Save')} />
);
