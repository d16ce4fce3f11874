/*
 * Opens the view editor from a toolbar and afterwards tells the owner of the button, if it wants
 * to know.
 */
import { Icons } from '../../common/icons/Icons';
import type { OwnedItemProps } from '../../header/OwnedItemProps';
import { ToolbarItem } from '../../header/ToolbarItem';
import type { ClientView } from '../../types/ClientView';
import { openViewEditor } from '../../utils/openViewEditor';

/**
 * Shared by all taps, so it must not be changed in place.
 */
const EMPTY_VIEW: ClientView = { name: '', size: 1, items: [] };

/** Lets the user compose a view, beginning with one empty panel. */
export function AddViewButton({ onTap, ...others }: OwnedItemProps) {
  const addView = () => {
    openViewEditor(EMPTY_VIEW);
    onTap?.();
  };
  return <ToolbarItem {...others} icon={Icons.add} title={KZ._('Add View')} onTap={addView} />;
}
