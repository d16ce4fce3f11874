/** The web service restarts under a screen that somebody has arranged, and finds its recorders one after the other. */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import {
  connect,
  openAfresh,
  PATIENCE,
  panel,
  row,
  seeConnected,
  seeMoving,
  seePicture,
  serveClient,
  system,
} from './browserClient';
import { pointer, readFrame, search, until } from './browserSearch';
import { button } from './user';

const TEST_ROOM = 20;

const MINUTE = 60_000;

/** What the next start begins with. The time that is left out is new whenever windows tell each other of it. */
const STORED = `JSON.stringify(Object.entries(localStorage).filter(([key]) => key !== 'tokensStored').sort())`;

const readHash = (page: Page): string => new URL(page.url()).hash;

async function arrangeLive(page: Page): Promise<void> {
  await button(page, 'Live').click();
  await button(page, '4 panels').click();
  await row(page, 'Camera 7').dragTo(panel(page, 2));
  await row(page, 'Camera 3').dragTo(panel(page, 3));
}

const seeLive = (page: Page) => seeMoving(panel(page, 2, 'Camera 7'), panel(page, 3, 'Camera 3'));

async function arrangeSearch(page: Page): Promise<void> {
  const end = new Date(Math.floor(Date.now() / MINUTE) * MINUTE - 5 * MINUTE);
  await search(page, ['Camera 7', 'Camera 3'], { start: new Date(+end - 10 * MINUTE), end });
}

/** A picture may be left over from before. So the pointer leads to another one, and back. */
async function seeSearch(page: Page): Promise<void> {
  const shown = panel(page, 1, 'Camera 7');
  await seePicture(shown);
  await seePicture(panel(page, 2, 'Camera 3'));
  const frame = await readFrame(shown);
  await pointer(page).press('ArrowRight');
  await until(() => readFrame(shown)).not.toBe(frame);
  await pointer(page).press('ArrowLeft');
  await until(() => readFrame(shown)).toBe(frame);
}

test.each([
  { what: 'live video', arrange: arrangeLive, see: seeLive },
  { what: 'a search', arrange: arrangeSearch, see: seeSearch },
])(
  '$what is there again after a restart that lists one system after the other, also in a window that is loaded meanwhile',
  async ({ arrange, see }) => {
    const { demo, address } = await serveClient({ recorders: ['northGate', 'testRoom'] });
    const first = await openAfresh(address, {
      viewport: { width: 1440, height: 900 },
      timezoneId: 'Asia/Kolkata', // or nobody could choose the recorder's clock
    });
    await connect(first, 'Test Room');
    await seeConnected(first, 'Test Room');
    await arrange(first);
    await see(first);
    const [stored, hash] = [await first.evaluate(STORED), readHash(first)];
    // The browser reports whatever the restart has refused as errors of the page.
    const [staying, loaded] = [await first.context().newPage(), await first.context().newPage()];
    await staying.goto(first.url());
    await first.close();
    await see(staying);

    demo.removeRecorder(TEST_ROOM);
    demo.endSessions();
    demo.cutConnections();
    await loaded.goto(address + hash);
    await system(loaded, 'North Gate').waitFor(PATIENCE); // nobody has connected it here
    expect(readHash(loaded)).toBe(hash);
    demo.addRecorder('testRoom');
    for (const page of [loaded, staying]) {
      await see(page);
      expect(readHash(page)).toBe(hash);
      expect(await page.evaluate(STORED)).toBe(stored);
    }
  },
);
