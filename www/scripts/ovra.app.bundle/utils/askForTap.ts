import ApplicationActions from '../actions/ApplicationActions';
import ApplicationStore from '../stores/ApplicationStore';
import { MessageDialogTypes } from '../types/MessageDialog';

/**
 * Asks for another tap before files are saved, and resolves with whether it has come. Where another message takes the place of the
 * question, that comes back after it.
 */
export function askForTap(): Promise<boolean> {
  return new Promise((resolve) => {
    const answer = (isAgreed: boolean) => () => {
      unlisten();
      resolve(isAgreed);
    };
    const question = {
      type: MessageDialogTypes.YES_NO,
      message: KZ._('The file is ready. Save it now?'),
      onOK: answer(true),
      onCancel: answer(false),
      outlivesPage: true,
    };
    const show = () => {
      if (!ApplicationStore.getMessageDialogData()) ApplicationActions.showMessageDialog.defer(question);
    };
    const unlisten = ApplicationStore.listen(show);
    show();
  });
}
