import type { SystemRecord } from '../core/records';
import { _ } from '../core/texts';
import { askYesOrNo } from '../kit/modal/askYesOrNo';

/** The forms of the administration that hold something unsaved, each with the id of its system. */
export const unsavedForms = new Set<{ readonly systemId: string | undefined }>();

/** Loads the page anew without a question: the browser would ask about what is unsaved. */
export function reloadAnyway(): void {
  unsavedForms.clear();
  location.reload();
}

/** The pages of a system end with its log-in. Where something is unsaved there, the user decides. */
export function askToLogOut(systems: readonly SystemRecord[], logOut: () => void): void {
  const ids = systems.map(({ server }) => server.id);
  const losesAny = [...unsavedForms].some(({ systemId = '' }) => ids.includes(systemId));
  if (losesAny) askYesOrNo(_('You have unsaved changes. Continue?'), logOut);
  else logOut();
}
