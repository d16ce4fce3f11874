import ApplicationActions from '../../actions/ApplicationActions';
import EditViewPageActions from '../../actions/EditViewPageActions';
import { Icons } from '../../common/icons/Icons';
import type { OwnedItemProps } from '../../header/OwnedItemProps';
import { ToolbarItem } from '../../header/ToolbarItem';
import { PageTypes } from '../../libs/PageTypes';
import type { ClientView } from '../../types/ClientView';

const EMPTY_VIEW: ClientView = { name: '', size: 1, items: [] };

/** Lets the user compose a view, beginning with one empty panel. */
export function AddViewButton({ onTap, ...others }: OwnedItemProps) {
  const addView = () => {
    EditViewPageActions.clearEditView();
    EditViewPageActions.setEditViewTarget(EMPTY_VIEW);
    ApplicationActions.changePage(PageTypes.editView);
    onTap?.();
  };
  return <ToolbarItem {...others} icon={Icons.add} title={KZ._('Add View')} onTap={addView} />;
}
