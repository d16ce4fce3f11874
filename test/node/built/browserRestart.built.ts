/** What somebody has arranged in the browser client is there again, whatever has come in between. */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { readAddress } from '../../../www/scripts/advanced/address/readAddress';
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

const BROWSER = {
  viewport: { width: 1440, height: 900 },
  timezoneId: 'Asia/Kolkata', // or nobody could choose the recorder's clock
};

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
  const findMoment = () => {
    const screen = readAddress(readHash(page).slice(1));
    return screen?.mode === 'search' ? Number(screen.moment) - Number(screen.span?.start) : undefined;
  };
  await until(findMoment).toBe(0); // the address follows
}

test.each([
  { what: 'live video', arrange: arrangeLive, see: seeLive },
  { what: 'a search', arrange: arrangeSearch, see: seeSearch },
])(
  '$what is there again after a restart that lists one system after the other, also in a window that is loaded meanwhile',
  async ({ arrange, see }) => {
    const { demo, address } = await serveClient({ recorders: ['northGate', 'testRoom'] });
    const first = await openAfresh(address, BROWSER);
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

/** Loads the page anew once its address tells where the user has gone. */
async function reloadIn(page: Page, mode: 'search' | 'configuration'): Promise<void> {
  await until(() => readAddress(readHash(page).slice(1))?.mode).toBe(mode);
  await page.reload();
}

test('a wall is there again after a reload in each mode, after a double click that is taken back, and the next day', async () => {
  const { address } = await serveClient({ recorders: ['testRoom'] });
  const page = await openAfresh(address, BROWSER);
  await connect(page, 'Test Room');
  await seeConnected(page, 'Test Room');
  await arrangeLive(page);
  await seeLive(page);
  const wall = readHash(page);
  const seeWall = async (shown: Page) => {
    await seeLive(shown);
    await until(() => readHash(shown)).toBe(wall);
  };

  await page.reload();
  await seeWall(page);
  await arrangeSearch(page);
  await reloadIn(page, 'search');
  await seeSearch(page);
  await button(page, 'Live').click();
  await seeWall(page);
  await button(page, 'Configuration').click();
  await reloadIn(page, 'configuration');
  await seeConnected(page, 'Test Room');
  await button(page, 'Live').click();
  await seeWall(page);

  await row(page, 'Camera 9').dblclick();
  await seePicture(panel(page, 2, 'Camera 10'));
  await until(() => readHash(page)).not.toBe(wall);
  await page.goBack();
  await seeWall(page);

  const nextDay = await page.context().newPage(); // which has nothing of the session
  await page.close();
  await nextDay.goto(address);
  await seeWall(nextDay);
});
