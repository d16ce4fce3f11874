/*
 * Gives a tool bar item the icon and title for saving, which stand after the props so that an
 * owner can't replace them.
 */
import { Icons } from '../common/icons/Icons';
import { ToolbarItem, type ToolbarItemProps } from './ToolbarItem';

/**
 * Unlike `OwnedItemProps`, this lets the owner disable the item, and `onTap` is handed on as it
 * is.
 */
type SaveButtonProps = Pick<ToolbarItemProps, 'className' | 'displayTitle' | 'disabled' | 'onTap'>;

export const SaveButton = (props: SaveButtonProps) => (
  <ToolbarItem {...props} icon={Icons.save} title={KZ._('Save')} />
);
