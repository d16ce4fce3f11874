/** Milliseconds for which a browser can still read a download that has begun. */
const LIFETIME = 60_000;

/** Milliseconds between two downloads. Of several that begin at once, some browsers keep only the last. */
const INTERVAL = 1000;

/** Asks the user for another tap, and resolves with whether it has come. */
type AskForTap = () => Promise<boolean>;

/**
 * Whether the page was opened from the Home Screen of an iPhone or iPad. There, a download saves nothing, or shows the file in place of
 * the page, with no way back.
 */
export const isOnHomeScreen = (): boolean => 'standalone' in navigator && navigator.standalone === true;

/**
 * Hands files to the user: as downloads, or by the browser's share sheet from the Home Screen. That opens only for some seconds after a
 * tap, and never on a page that has come over plain HTTP: then this fails.
 */
export async function saveFiles(files: readonly File[], askForTap?: AskForTap): Promise<void> {
  if (isOnHomeScreen()) return share([...files], askForTap);
  for (const file of files) {
    if (file !== files[0]) await new Promise((resolve) => setTimeout(resolve, INTERVAL));
    download(file);
  }
}

async function share(files: File[], askForTap?: AskForTap): Promise<void> {
  try {
    await navigator.share({ files });
  } catch (reason) {
    const { name } = reason as Error;
    if (name === 'AbortError') return; // the user has closed the sheet
    if (name !== 'NotAllowedError' || !askForTap) throw reason;
    if (await askForTap()) await share(files);
  }
}

function download(file: File): void {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(file);
  link.download = file.name;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), LIFETIME);
}
