import { MessageDialogTypes } from '../types/MessageDialog';
import { showInTurn } from './tellInTurn';

/** Asks for another tap before files are saved, and resolves with whether it has come. */
export const askForTap = (): Promise<boolean> =>
  new Promise((resolve) => {
    showInTurn({
      type: MessageDialogTypes.YES_NO,
      message: KZ._('The file is ready. Save it now?'),
      onOK: () => resolve(true),
      onCancel: () => resolve(false),
    });
  });
