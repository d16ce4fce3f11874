import { _ } from '../core/texts';
import { askYesOrNo } from '../kit/modal/askYesOrNo';
import { LOGOUT, writeList } from './localStore';
import { deleteTokens } from './tokenVault';
import { isAnyUnsaved } from './unsavedEdits';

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
  if (await isAnyUnsaved()) askYesOrNo(_('You have unsaved changes. Continue?'), logOut);
  else logOut();
}
