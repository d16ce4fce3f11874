import type { SystemRecord } from '../../core/records';
import { _ } from '../../core/texts';
import { askYesOrNo } from '../askYesOrNo';
import { FormEdit } from '../FormEdit';

/** The pages of a system end with its log-in. Where something is unsaved there, the user decides. */
export function askToLogOut(systems: readonly SystemRecord[], logOut: () => void): void {
  if (systems.some(({ server }) => FormEdit.isAnyEdited(server.id))) {
    askYesOrNo(_('You have unsaved changes. Continue?'), logOut);
  } else logOut();
}
