/*
 * Draws a toolbar item that deletes a view once the user has agreed in a dialog. Then the view is
 * removed by its stored name and the page changes to the views, as there is nothing left to edit.
 */
import ApplicationActions from '../../actions/ApplicationActions';
import ViewActions from '../../actions/ViewActions';
import { Icons } from '../../common/icons/Icons';
import type { OwnedItemProps } from '../../header/OwnedItemProps';
import { ToolbarItem } from '../../header/ToolbarItem';
import { PageTypes } from '../../libs/PageTypes';
import { MessageDialogTypes } from '../../types/MessageDialog';

type DeleteViewButtonProps = OwnedItemProps & {
  /** The name by which the view is kept, whatever has been typed since. */
  editViewTargetName: string;
};

export function DeleteViewButton({ editViewTargetName, onTap, ...others }: DeleteViewButtonProps) {
  const askFirst = () => {
    ApplicationActions.showMessageDialog({
      message: KZ._('Are you sure you want to delete this view?'),
      type: MessageDialogTypes.YES_NO,
      onOK: () => {
        ViewActions.removeClientView(editViewTargetName);
        ApplicationActions.changePage(PageTypes.views);
      },
    });
    // Called as soon as the dialog has been requested, without waiting for the answer, so it
    // doesn't mean that the view is deleted.
    onTap?.();
  };
  // The other props come first, so they can't replace the icon, the title or the question.
  return <ToolbarItem {...others} icon={Icons.delete} title={KZ._('Delete View')} onTap={askFirst} />;
}
