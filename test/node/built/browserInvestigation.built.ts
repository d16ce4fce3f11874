/**
 * An investigator's hour at a desk: a moment is found by one recorder's clock and looked at on another one, in its own zone, and
 * what was marked there is what leaves.
 */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { frameNumberAt } from '../../../demo/frameNumbers';
import { readVideoFile } from '../../../demo/testing/readVideoFile';
import { recordedTenMinutes } from '../../../www/scripts/advanced/panels/testing/recordedTenMinutes';
import { connect, dialog, logIn, openAfresh, panel, row, seeConnected, serveClient } from './browserClient';
import { bar, exportMarked, isOfSecond, placeOn, readFrame, search, until } from './browserSearch';
import { button, OPERATOR } from './user';

/** Five and a half hours ahead of Greenwich all year. The recorders are there, and one hour ahead. */
const ZONE = 'Asia/Kolkata';

const FRAME_RATE = 15;

const SECOND = 1000;
const HOUR = 3_600_000;

const TEST_ROOM = 20;

/** The second of the search, which is shown with its zone. */
const readSecond = async (page: Page) =>
  Date.parse((await page.locator('#timestamp').innerText()).replace(/[()]/g, ''));

/** Rests, and gives the number of the frame that the first panel shows. It is of the second that the page tells. */
async function rest(page: Page): Promise<number> {
  await button(page, 'Pause').click();
  await page.getByText('Paused', { exact: true }).waitFor();
  let frame = Number.NaN;
  await until(async () => {
    frame = await readFrame(panel(page, 1));
    return isOfSecond(frame, await readSecond(page));
  }).toBe(true);
  return frame;
}

async function markHere(page: Page, entry: string): Promise<void> {
  await panel(page, 1).click({ button: 'right' });
  await page.getByRole('menuitem', { name: entry }).click();
}

test('a moment is the same on every recorder, and a file begins and ends with the pictures that were marked', async () => {
  const { demo, address } = await serveClient({ recorders: ['testRoom', 'northGate'], isNumbered: true });
  const page = await openAfresh(address, { viewport: { width: 1440, height: 900 }, timezoneId: ZONE });
  await connect(page, 'Test Room');
  await seeConnected(page, 'Test Room');
  await connect(page, 'North Gate');
  await logIn(dialog(page, 'Log in to North Gate'), OPERATOR);
  await seeConnected(page, 'North Gate');

  const span = recordedTenMinutes();
  const middle = (span.start.getTime() + span.end.getTime()) / 2;
  demo.setRecordings(TEST_ROOM, { camera: 1 }, [
    { start: span.start.getTime(), end: middle, flags: 0 },
    { start: middle + 3 * SECOND, end: span.end.getTime(), flags: 0 },
  ]);
  await search(page, ['Camera 1'], span);
  const { x, y } = await placeOn(page, 0.495);
  await page.mouse.click(x, y);
  await button(page, 'Forward').click();
  await until(() => readSecond(page)).toBeGreaterThan(middle + 3 * SECOND);
  await rest(page);

  await row(page, 'Camera 1').click();
  await row(page, 'Front door').click();
  const shown = new Date(span.start.getTime() + HOUR).toISOString().slice(11, 16);
  expect(await bar(page).getByLabel('Start time').inputValue()).toBe(shown);
  await bar(page).getByRole('button', { name: 'Search' }).click();
  await panel(page, 1, 'Front door').waitFor();
  const first = await rest(page);
  await markHere(page, 'Start Export Here');
  await button(page, 'Forward').click();
  const begin = await readSecond(page);
  await until(() => readSecond(page)).toBeGreaterThan(begin + 2 * SECOND);
  const last = await rest(page);
  await markHere(page, 'End Export Here');
  const { frames } = await readVideoFile((await exportMarked(page)).file);
  const exported = frames.map(({ taken }) => frameNumberAt(taken, FRAME_RATE));
  expect(exported[0]).toBe(first);
  expect(exported.slice(-FRAME_RATE)).toContain(last); // the web service exports whole seconds
});
