/**
 * An investigator's hour at a desk: a moment is found once, by one recorder's clock, and is still there on another one, in its own
 * zone, whatever is looked at in between. What was marked is what leaves.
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
const OFFSET = '+05:30';

const FRAME_RATE = 15;

const SECOND = 1000;
const MINUTE = 60 * SECOND;
const HOUR = 60 * MINUTE;

const TEST_ROOM = 20;

/** The second of the search, by the browser's clock. */
async function readSecond(page: Page): Promise<number> {
  const [time] = (await page.locator('#timestamp').innerText()).split(' (');
  return Date.parse(`${time} ${OFFSET}`);
}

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

/** Sees the search rest at a second. Another one begins there with its first picture. */
async function seeMoment(page: Page, second: number): Promise<void> {
  await rest(page);
  expect(await readSecond(page)).toBe(second);
}

async function markHere(page: Page, entry: string): Promise<void> {
  await panel(page, 1).click({ button: 'right' });
  await page.getByRole('menuitem', { name: entry }).click();
}

/** Of the tool bar. */
const openMode = (page: Page, name: string) =>
  page.getByRole('group', { name: 'Mode' }).getByRole('button', { name }).click();

/** By its name beside its row, which tells whether it is seen. */
const searched = (page: Page, camera: string) =>
  page.getByRole('group', { name: 'Inputs' }).getByRole('button', { name: camera });

const clockOf = (time: number) => new Date(time).toISOString().slice(11, 16);

test('a moment that was found stays on every recorder, and a file begins and ends with the pictures that were marked', async () => {
  const { demo, address } = await serveClient({ recorders: ['testRoom', 'northGate'], isNumbered: true });
  const page = await openAfresh(address, { viewport: { width: 1440, height: 900 }, timezoneId: ZONE });
  await connect(page, 'Test Room');
  await seeConnected(page, 'Test Room');
  await connect(page, 'North Gate');
  await logIn(dialog(page, 'Log in to North Gate'), OPERATOR);
  await seeConnected(page, 'North Gate');

  const span = recordedTenMinutes();
  const start = span.start.getTime();
  const gap = start + 8 * MINUTE;
  demo.setRecordings(TEST_ROOM, { camera: 1 }, [
    { start, end: gap, flags: 0 },
    { start: gap + 3 * SECOND, end: span.end.getTime(), flags: 0 },
  ]);
  await search(page, ['Camera 1'], span);
  const { x, y } = await placeOn(page, 0.798);
  await page.mouse.click(x, y);
  await button(page, 'Forward').click();
  await until(() => readSecond(page)).toBeGreaterThan(gap + 3 * SECOND);
  await rest(page);
  const found = await readSecond(page);

  const quickExport = bar(page).getByRole('button', { name: 'Quick Export' });
  await bar(page)
    .getByLabel('End time')
    .fill(clockOf(start + 9 * MINUTE));
  await until(() => quickExport.isDisabled()).toBe(true);
  expect(await quickExport.getAttribute('title')).toMatch(/search/i);
  await row(page, 'Camera 2').click();
  await bar(page).getByRole('button', { name: 'Search' }).click();
  await panel(page, 2, 'Camera 2').waitFor();
  await seeMoment(page, found);
  expect(await quickExport.isEnabled()).toBe(true);

  await searched(page, 'Camera 2').click();
  await panel(page, 1, 'Camera 2').waitFor();
  const first = await rest(page);
  await markHere(page, 'Start Export Here');
  await button(page, 'Forward').click();
  await until(() => readSecond(page)).toBeGreaterThan(found + 2 * SECOND);
  const last = await rest(page);
  const left = await readSecond(page);
  await markHere(page, 'End Export Here');
  await searched(page, 'Camera 2').click();
  await panel(page, 2, 'Camera 2').waitFor();
  await button(page, 'Thumbnails').click();
  await until(() => panel(page, 1).innerText()).toMatch(/one camera/i);
  await button(page, 'Timeline').click();
  await panel(page, 2, 'Camera 2').waitFor();
  await seeMoment(page, left);

  await openMode(page, 'Live');
  await page.locator('#layout4').click();
  await panel(page, 1, 'Front door').click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Search This Camera' }).click();
  await searched(page, 'Front door').waitFor();
  await seeMoment(page, left);
  expect(await bar(page).getByLabel('Start time').inputValue()).toBe(clockOf(start + HOUR));
  const zoomIn = bar(page).getByRole('button', { name: 'Zoom in' }).first();
  await zoomIn.click();
  await until(() => zoomIn.isDisabled()).toBe(true); // no search can be shorter
  await seeMoment(page, left);
  const { frames } = await readVideoFile((await exportMarked(page)).file);
  const exported = frames.map(({ taken }) => frameNumberAt(taken, FRAME_RATE));
  expect(exported[0]).toBe(first);
  expect(exported.slice(-FRAME_RATE)).toContain(last); // the web service exports whole seconds

  await page.keyboard.press('Escape');
  await openMode(page, 'Live');
  await page.goBack();
  await searched(page, 'Front door').waitFor();
  await seeMoment(page, left);
  await until(() => button(page, 'Export and Download Video').isEnabled()).toBe(true);
});
