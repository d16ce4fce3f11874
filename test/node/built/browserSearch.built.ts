/** Finds a moment in the recordings and hands it on as a file, as somebody does who is in another time zone. */
import { unzipSync } from 'fflate';
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { numberOf } from '../../../demo/testing/numberOf';
import { readVideoFile } from '../../../demo/testing/readVideoFile';
import { writeAddress } from '../../../www/scripts/advanced/address/writeAddress';
import { panelItem } from '../../../www/scripts/advanced/core/addressCodes';
import { recordedTenMinutes } from '../../../www/scripts/advanced/panels/testing/recordedTenMinutes';
import { EnginePage } from '../engines/EnginePage';
import { seeMotion } from '../seeMotion';
import {
  connectAll,
  hearOfAbsence,
  openAfresh,
  panel,
  row,
  seeConnected,
  serveClient,
} from './browserClient';
import {
  exportMarked,
  isOfSecond,
  placeOn,
  pointer,
  readFrame,
  readTime,
  type Span,
  save,
  search,
  until,
} from './browserSearch';
import { checkAccessibility } from './checkAccessibility';
import { button } from './user';

/** Five and a half hours ahead of the recorder all year. */
const ZONE = 'Asia/Kolkata';

/** The second at which the search rests. */
async function readPointer(page: Page, { start }: Span): Promise<number> {
  // Picks a time such as "2:30:15 PM" out of the slider's text and puts the day of the start
  // before it. The day is that of UTC, which is also the recorder's clock, as `ZONE` is five and a
  // half hours ahead of both. The span must therefore lie within one day.
  const [time] = (await pointer(page).getAttribute('aria-valuetext'))?.match(/[\d:]+ [AP]M/) ?? [];
  return readTime(`${start.toISOString().slice(0, 10)} ${time}`);
}

/** Waits until the frames of both cameras are of the second that is shown, and gives that. */
async function seeFrames(page: Page, span: Span): Promise<number> {
  // Kept outside the poll, which sets it anew at each look. What is returned is thus the time of
  // the look that succeeded. If the pointer moves on between reading the time and the frames, they
  // disagree and the poll looks again.
  let time = Number.NaN;
  await until(async () => {
    time = await readPointer(page, span);
    const numbers = await Promise.all([1, 2].map((number) => readFrame(panel(page, number))));
    return numbers.map((number) => isOfSecond(number, time));
  }).toEqual([true, true]);
  return time;
}

async function scrub(page: Page, from: number, to: number): Promise<void> {
  // Both places are measured before the button goes down, so nothing has to be looked up during
  // the drag.
  const [first, last] = [await placeOn(page, from), await placeOn(page, to)];
  await page.mouse.move(first.x, first.y);
  await page.mouse.down();
  // In 20 steps the page gets moves along the way, as from a hand, and not a single jump to the
  // end.
  await page.mouse.move(last.x, last.y, { steps: 20 });
  await page.mouse.up();
}

/**
 * Sets one end of an export by the menu of the timeline. The share counts from 0 to 1 over the
 * span, so 0.3 of ten minutes is three minutes after its start.
 */
async function mark(page: Page, share: number, entry: string): Promise<void> {
  const { x, y } = await placeOn(page, share);
  await page.mouse.click(x, y, { button: 'right' });
  await page.getByRole('menuitem', { name: entry }).click();
}

/** Waits until a file plays, as it does in the browser of whoever gets it. */
async function seePlaying(page: Page, body: Buffer): Promise<void> {
  const player = await page.context().newPage();
  // Answers the request from memory, so no server needs to have the file. The route must be there
  // before the page goes to the address.
  await player.route('**/handed-on.mp4', (route) => route.fulfill({ body, contentType: 'video/mp4' }));
  await player.goto(new URL('handed-on.mp4', page.url()).href);
  const play = 'document.querySelector("video").play()';
  // The browser shows a bare video file in a document with a `video` element of its own.
  // `evaluate` waits for the promise of `play`, so a file that it refuses to play fails the test
  // here.
  await player.evaluate(play);
  await until(() => player.evaluate('document.querySelector("video").currentTime')).toBeGreaterThan(1);
  await player.close();
}

test('a moment is found by the clock of its recorder, and leaves as files that play and hold just that', async () => {
  const { demo, address } = await serveClient({
    recorders: ['testRoom'],
    road: { proxy: 'answers' },
  });
  const page = await openAfresh(address, { viewport: { width: 1440, height: 900 }, timezoneId: ZONE });
  await button(page, 'Log in').click(); // at the proxy
  await connectAll(page);
  await seeConnected(page, 'Test Room');
  await hearOfAbsence(page);
  const span = recordedTenMinutes();
  await search(page, ['Camera 1', 'Camera 2'], span);
  expect(await seeFrames(page, span)).toBe(span.start.getTime());
  await checkAccessibility(page);

  await scrub(page, 0.1, 0.5);
  const scrubbed = await seeFrames(page, span);
  // A precision of -4 allows a difference of less than 5000 milliseconds. Half of ten minutes is
  // 300,000, so the pointer may rest up to five seconds beside it.
  expect(scrubbed - span.start.getTime()).toBeCloseTo(300_000, -4);
  await button(page, 'Reverse').click();
  // Going back below the place first, and then more than two seconds beyond it, shows that both
  // directions really play.
  await until(() => readPointer(page, span)).toBeLessThan(scrubbed);
  await button(page, 'Forward').click();
  await until(() => readPointer(page, span)).toBeGreaterThan(scrubbed + 2000);
  await button(page, 'Pause').click();
  const picture = await save(page, button(page, 'Save Image'));
  // The number is read from the saved picture itself, and must belong to the second at which the
  // paused search has come to rest.
  expect(isOfSecond(await numberOf(picture), await seeFrames(page, span))).toBe(true);

  // The marks lie about 180 and 198 seconds after the start, which gives files of about 18
  // seconds, long enough for `seePlaying` to get beyond its first second.
  await mark(page, 0.3, 'Mark Export Start');
  await mark(page, 0.33, 'Mark Export End');
  const { file: archive, start, end } = await exportMarked(page);
  const files = unzipSync(archive);
  expect(Object.keys(files)).toEqual(['Camera 1.mp4', 'Camera 2.mp4']);
  for (const file of Object.values(files)) {
    const { duration, frames } = await readVideoFile(file);
    // The marks are in milliseconds and the duration in seconds. One decimal allows a difference
    // of less than 0.05 seconds.
    expect(duration).toBeCloseTo((end - start) / 1000, 1);
    expect(frames[0]?.taken).toBe(start);
    // The start belongs to the export and the end does not: a frame taken exactly at `end` would
    // already be one too many.
    expect(frames.filter(({ taken }) => taken < start || taken >= end)).toEqual([]);
    await seePlaying(page, Buffer.from(file));
  }

  // Leaving the page has to close whatever it had open at the recorder.
  await page.goto('about:blank');
  const countOpen = () => ({ ...demo.openSearches(), exports: demo.openExports() });
  // The web service keeps the files a while, since the browser may still be fetching them.
  await until(countOpen).toEqual({ search: 0, metadata: 0, thumbnails: 0, exports: 1 });
});

/** The address of a search by the first two cameras. */
function writeSearch({ start, end }: Span): string {
  // Panels count from 0 in an address, but from 1 in `panel`: camera 1 goes to panel 0 here and is
  // seen in panel 1.
  const items = [1, 2].map((itemId, panel) => ({ panel, systemId: '20', itemId, kind: panelItem.camera }));
  const span = { start: start.getTime(), end: end.getTime() };
  return writeAddress({ mode: 'search', searchMode: 'timeline', items, audioInputs: [], span });
}

test.each([
  { width: 1024, height: 768 },
  { width: 390, height: 844 },
])('a finger finds a moment in $width × $height', async (viewport) => {
  const { address } = await serveClient({ recorders: ['testRoom'] });
  const span = recordedTenMinutes();
  // The address alone opens the search, and nothing is connected by hand. The browser's zone is
  // the recorder's here, unlike in the first test.
  const page = await openAfresh(`${address}#${writeSearch(span)}`, {
    viewport,
    hasTouch: true,
    timezoneId: 'UTC',
  });
  expect(await seeFrames(page, span)).toBe(span.start.getTime());
  await checkAccessibility(page);
  await button(page, 'Hide navigation').tap();
  // The place on the timeline is measured only after the navigation has gone, since the room that
  // this frees could move it.
  await row(page, 'Test Room').waitFor({ state: 'hidden' });
  const { x, y } = await placeOn(page, 0.5);
  await page.touchscreen.tap(x, y);
  // `seeFrames` may still find the old second, with frames that fit it. The poll around it goes on
  // until the pointer has left the start.
  await until(() => seeFrames(page, span)).toBeGreaterThan(span.start.getTime());
  await checkAccessibility(page);
});

test('a tablet with WebKit plays a search', async () => {
  const { address } = await serveClient({ recorders: ['testRoom'] });
  await EnginePage.use('webkit', { width: 1024, height: 768 }, async (page) => {
    await page.goto(`${address}#${writeSearch(recordedTenMinutes())}`);
    // Waits for the pointer to stand at the beginning, which tells that the search is there before
    // it is played.
    await page.waitFor({ selector: '[role="slider"][aria-valuenow="0"]' });
    await page.click({ selector: 'button[title="Forward"]' });
    const picture = `document.querySelector('[aria-label^="Panel 1,"] canvas').toDataURL()`;
    await seeMotion(() => page.evaluate(picture));
    await page.click({ selector: 'button[title="Pause"]' });
    await page.waitFor({ name: 'Paused' });
    await checkAccessibility(page);
    expect(await page.listErrors()).toEqual([]);
  });
});
