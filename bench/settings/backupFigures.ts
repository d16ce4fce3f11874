/*
 * Compares the application's encrypted backup with one that a bare page makes from the same
 * content. The two alternate in one browser context, and the figure is the ratio of their median
 * times.
 */
import { decryptBackup } from '../../test/node/built/decryptBackup';
import { waitFor } from '../../test/node/engines/waitFor';
import { type Figure, medianOf } from '../Figure';
import type { Visit } from '../lists/Visit';

const RUNS = 7;
const PASSPHRASE = 'backup';

type Shared = { waiting: number; text: string };

/** How long the user waits for an encrypted backup, and how long a bare page takes for the same file. They take turns. */
export async function measureBackup({ page }: Visit, pages: string): Promise<Figure> {
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).click();
  const rival = await page.context().newPage();
  await rival.goto(`${pages}settings/backup.html`);

  await tap('Menu');
  await tap('Configuration');
  await tap('APPLICATION');
  const runs: { own: number; bare: number }[] = [];
  let size = 0;
  for (let run = 0; run < RUNS; run++) {
    // Each page comes to the front before its turn, since browsers slow down pages in the
    // background.
    await page.bringToFront();
    await tap('Backup Configuration');
    // Typed once; the later runs count on the dialog still holding it.
    if (run === 0) await page.getByRole('dialog').getByRole('textbox').fill(PASSPHRASE);
    await tap('Backup');
    const { waiting, text } = await waitFor('the share sheet', () =>
      page.evaluate<Shared | undefined>('takeShared()'),
    );
    // The decrypted text is put into the script for the other page as source code, so it has to be
    // a valid expression there, as JSON is.
    const record = decryptBackup(text, PASSPHRASE);
    size = record.length;
    await rival.bringToFront();
    const bare = await rival.evaluate<number>(`makeBackup(${record}, '${PASSPHRASE}')`);
    runs.push({ own: waiting, bare });
  }
  // Medians are taken before dividing: 300 ms against 250 ms gives 1.2.
  const [own, bare] = [medianOf(runs.map((run) => run.own)), medianOf(runs.map((run) => run.bare))];
  return {
    name: 'time from the tap to the share sheet of an encrypted backup, against a bare page that makes the file',
    value: own / bare,
    limit: 1.5,
    unit: '×',
    beside: `${own.toFixed()} and ${bare.toFixed()} ms for ${(size / 1e6).toFixed(1)} MB`,
  };
}
