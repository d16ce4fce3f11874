/** Finds a recording as somebody does who is in another time zone: sets up a search, drags, and plays an event of the list. */
import { range } from 'es-toolkit';
import type { Page } from 'playwright';
import { expect, test, vi } from 'vitest';
import { frameNumberAt } from '../../../demo/frameNumbers';
import type { Stretch } from '../../../demo/steering';
import { numberOf } from '../../../demo/testing/numberOf';
import { FLAG_FREE_RUN, FLAG_MOTION } from '../../../www/scripts/api-v2/head/metadataFlags';
import { addDemo } from './addDemo';
import { build } from './build';
import { checkAccessibility } from './checkAccessibility';
import { dragTimeline, readStart, readTime } from './searchPage';
import { button, panel, title } from './user';

/** Nine and a half hours behind the recorder all year. What the clock shows here, it has shown there before. */
const ZONE = 'Pacific/Marquesas';

/**
 * Pictures per second of the recordings. With it `frameNumberAt` turns a time into the number that
 * the picture of that moment bears.
 */
const FRAME_RATE = 15;

const PATIENCE = { timeout: 30_000, interval: 100 };

const MINUTE = 60_000;

/** A day without a gap, in which something moves in every other of ten minutes. */
function recordDay(): Stretch[] {
  // `setMilliseconds` gives the changed time as a number, so every stretch begins and ends on a
  // full second.
  const end = new Date().setMilliseconds(0);
  // Counts down from 144 to 1, and 144 times ten minutes are 24 hours. The first stretch begins
  // 1440 minutes before the end and has motion, as 144 is even; the last one ends at `end` and has
  // none. Each begins where the one before it ends.
  return range(144, 0, -1).map((before) => ({
    start: end - before * 10 * MINUTE,
    end: end - (before - 1) * 10 * MINUTE,
    flags: before % 2 === 0 ? FLAG_MOTION : FLAG_FREE_RUN,
  }));
}

/** The numbers of the frames that the panels show. */
async function readFrames(page: Page): Promise<number[]> {
  // The expression is handed over as text and evaluated in the page. The timeline and other
  // canvases with a role are no pictures and are left out.
  const pictures = "[...document.querySelectorAll('main canvas:not([role])')]";
  const addresses = await page.evaluate<string[]>(`${pictures}.map((canvas) => canvas.toDataURL())`);
  // What follows the comma of a data URL is the image in base64, from which `numberOf` reads the
  // number. The order remains that of the panels.
  return Promise.all(
    addresses.map((address) => numberOf(Buffer.from(address.split(',')[1] ?? '', 'base64'))),
  );
}

test('a recording is found by the clock of its recorder, and nothing of the search is left', async () => {
  const recorders = ['testRoom', 'warehouse'] as const;
  const { demo, device, page } = await addDemo(build, { recorders }, { timezoneId: ZONE });
  for (const camera of [1, 2]) demo.setRecordings(20, { camera }, recordDay());
  await button(page, 'Menu').click();
  await page.getByRole('navigation').getByText('Search', { exact: true }).click();
  await button(page, 'Select Cameras').click();
  await title(page, 'Select Camera').waitFor();
  await checkAccessibility(page);
  for (const camera of ['Camera 1', 'Camera 2']) await page.getByText(camera, { exact: true }).click();
  await button(page, 'Apply').click();
  // From here on the clock is that of the recorder. As it stands at GMT+0:00, what `readStart`
  // reads as Greenwich time is the true moment, and can be compared with what `readTime` and the
  // timeline give.
  await button(page, 'Timezone').click();
  await page.getByText('Server Time (GMT+0:00)').waitFor();
  await checkAccessibility(page);
  const start = await readStart(page);

  await button(page, 'Search').click();
  await button(page, 'Pause').waitFor();
  expect((await readTime(page)) - start).toBeLessThan(2 * MINUTE);
  // Two cameras share one search and one stream of metadata. Nothing asks for thumbnails yet.
  expect(demo.openSearches()).toEqual({ search: 1, metadata: 1, thumbnails: 0 });
  await checkAccessibility(page);

  // Dragging to the left moves on to a later time. The distance must be worth more than ten
  // minutes, so that playback alone can't explain it.
  const time = await dragTimeline(page, -150);
  expect(time - start).toBeGreaterThan(10 * MINUTE);
  const wanted = frameNumberAt(time, FRAME_RATE);
  // The pictures arrive some time after the drag. Both panels must then show the very same frame,
  // since both cameras were recorded alike.
  await vi.waitFor(async () => expect(await readFrames(page)).toEqual([wanted, wanted]), PATIENCE);
  // The clock shows no fractions: a position of 12.345 seconds past the minute is read as 12.
  expect(await readTime(page)).toBe(Math.floor(time / 1000) * 1000);

  await panel(page, 'Camera 1').click();
  await button(page, 'Share Frame').click();
  const shared = await device.takeShared();
  // The name carries the zone of the recorder, with "plus" and a hyphen in place of the signs in
  // "GMT+0:00".
  expect(shared.name).toMatch(/^Camera_1-[\d-]+-[AP]M-GMT-plus-0-00\.png$/);
  expect(await numberOf(shared.content)).toBe(wanted);
  await button(page, 'Back').click();

  await button(page, 'List Search').click();
  const event = page.getByRole('listitem').nth(2); // the first of each camera may be cut short
  // Read before the click, which leaves the list. The times are those of the recorder's clock,
  // hence the "UTC" when they are parsed below.
  const [, begin = '', end = ''] = (await event.innerText()).match(/Start: (.*)\s+End: (.*)/) ?? [];
  await checkAccessibility(page);
  await event.getByRole('button').click();
  await button(page, 'Pause').waitFor();
  await vi.waitFor(async () => {
    const date = await readTime(page);
    expect(date).toBeGreaterThan(Date.parse(`${begin} UTC`));
    expect(date).toBeLessThan(Date.parse(`${end} UTC`));
  }, PATIENCE);

  // The back button of the phone itself, not the one on the page. The requests to the demo end a
  // little later, so they are waited for.
  await device.announce('backbutton');
  await title(page, 'Search').waitFor();
  await vi.waitFor(
    () => expect(demo.openSearches()).toEqual({ search: 0, metadata: 0, thumbnails: 0 }),
    PATIENCE,
  );

  // The search now starts later than it did at first: the page has taken over the time that was
  // reached in playing.
  const left = await readStart(page);
  expect(left).toBeGreaterThan(start);
  await button(page, 'Cameras').click();
  await page.getByLabel('Filter', { exact: true }).fill('Warehouse');
  await page.getByText('Front door', { exact: true }).click();
  await button(page, 'Yes').click();
  await button(page, 'Apply').click();
  await page.getByText('Server Time (GMT+5:30)').waitFor();
  // 330 minutes are five and a half hours: what read 10:00 AM before reads 3:30 PM now.
  // `readStart` takes both for Greenwich time, so they differ although the moment hasn't changed.
  expect(await readStart(page)).toBe(left + 330 * MINUTE); // the same moment by another clock
  expect(device.crashes).toEqual([]);
});
