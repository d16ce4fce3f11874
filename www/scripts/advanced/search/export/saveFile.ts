import { isOnHomeScreen, saveFiles } from '@brinmoor/files';
import { _ } from '../../core/texts';
import { askYesOrNo } from '../../kit/modal/askYesOrNo';
import { showAlert } from '../../kit/modal/showAlert';

/** Whoever closes the question wants nothing more. */
const askForTap = () =>
  new Promise<boolean>((resolve) => askYesOrNo(_('The file is ready. Save it now?'), () => resolve(true)));

export const saveFile = (content: Blob, name: string): Promise<void> =>
  saveFiles([new File([content], name, { type: content.type })], askForTap);

/** Follows a link to a file where the browser itself can't save that. */
export async function followLink(event: Event): Promise<void> {
  if (!isOnHomeScreen()) return;
  event.preventDefault();
  const { href, download } = event.currentTarget as HTMLAnchorElement;
  try {
    const reply = await fetch(href);
    if (!reply.ok) throw new Error(`Status ${reply.status}`);
    await saveFile(await reply.blob(), download);
  } catch {
    showAlert(_('The video export has failed.  Please try again.'));
  }
}
