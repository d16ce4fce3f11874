import { _ } from '../core/texts';
import { askYesOrNo } from '../kit/modal/askYesOrNo';
import { unsavedForms } from './askToLogOut';
import { LOGOUT, writeList } from './localStore';
import { deleteTokens } from './tokenVault';
import { isUnsavedElsewhere } from './unsavedEdits';

/**
 * Notes a log-out from the web service, and has it made. It ends all windows of this browser: where something is unsaved in one
 * of them, the user decides.
 */
export async function askToLeave(leave: () => void): Promise<void> {
  const logOut = () => {
    writeList(LOGOUT, [true]);
    void deleteTokens();
    leave();
  };
  if (unsavedForms.size > 0) askYesOrNo(_('You have unsaved changes. Continue?'), logOut);
  else if (await isUnsavedElsewhere())
    askYesOrNo(_('You have unsaved changes in another window. Continue?'), logOut);
  else logOut();
}
