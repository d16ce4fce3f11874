import { isOnHomeScreen, saveFiles } from '@brinmoor/files';
import { _ } from '../../core/texts';
import { askYesOrNo } from '../../kit/modal/askYesOrNo';
import { showAlert } from '../../kit/modal/showAlert';

/** Saves a file for the user. That fails only from the Home Screen of an iPhone, such as over plain HTTP. */
export async function saveFile(content: Blob, name: string): Promise<void> {
  const file = new File([content], name, { type: content.type });
  await saveFiles([file], askForTap).catch(tellOfFailure);
}

/** Saves what a link leads to, where the browser itself would lose it. */
export async function followLink(event: Event): Promise<void> {
  if (!isOnHomeScreen()) return;
  event.preventDefault();
  const { href, download } = event.currentTarget as HTMLAnchorElement;
  if (!('share' in navigator)) {
    event.stopPropagation(); // nobody has got the file
    return tellOfFailure(); // before a long video is fetched in vain
  }
  try {
    const reply = await fetch(href);
    if (!reply.ok) throw new Error(`Status ${reply.status}`);
    await saveFile(await reply.blob(), download);
  } catch {
    showAlert(_('The video export has failed.  Please try again.'));
  }
}

/** Whoever closes the question wants nothing more. */
const askForTap = () =>
  new Promise<boolean>((resolve) => askYesOrNo(_('The file is ready. Save it now?'), () => resolve(true)));

const tellOfFailure = () =>
  showAlert(_('The file could not be saved. Open this page in Safari, and try again there.'));
