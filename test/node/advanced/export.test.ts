/*
 * Exports recorded video through the dialog and examines the file that the browser saves. searchBy
 * builds the address of a search, saveExport works the dialog and reads the download, and
 * readVideoFile tells the length and the frames of what came out. Two tests also watch how many
 * exports the demo service still holds open once the page is gone, which depends on whether the
 * file was fetched.
 */
import { readFile } from 'node:fs/promises';
import { unzipSync } from 'fflate';
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { readVideoFile } from '../../../demo/testing/readVideoFile';
import type { SearchScreen } from '../../../www/scripts/advanced/address/Screen';
import { writeAddress } from '../../../www/scripts/advanced/address/writeAddress';
import { panelItem } from '../../../www/scripts/advanced/core/addressCodes';
import { openClient } from './openClient';

const MINUTE = 60_000;
const TEST_ROOM = '20';

/** The address of a search of ten minutes by some cameras of the test room. */
function searchBy(cameras: readonly number[], further: Partial<SearchScreen> = {}) {
  // Rounds down to a full minute and goes back an hour, so the whole span is already past: at
  // 12:34:56 it runs from 11:34:00 to 11:44:00.
  const start = Math.floor(Date.now() / MINUTE) * MINUTE - 60 * MINUTE;
  const items = cameras.map((itemId, panel) => ({
    panel,
    systemId: TEST_ROOM,
    itemId,
    kind: panelItem.camera,
  }));
  const span = { start, end: start + 10 * MINUTE };
  return {
    start,
    address: `#${writeAddress({ mode: 'search', searchMode: 'timeline', items, audioInputs: [], span, ...further })}`,
  };
}

/** Exports what the dialog offers, and gives the file that the browser saves. */
async function saveExport(page: Page): Promise<{ name: string; bytes: Uint8Array }> {
  await page.getByRole('button', { name: 'Export', exact: true }).click();
  const link = page.getByRole('dialog').getByRole('link');
  // Waits and clicks together, as a wait that began after the click could miss the download.
  const [download] = await Promise.all([page.waitForEvent('download'), link.click()]);
  return { name: download.suggestedFilename(), bytes: await readFile(await download.path()) };
}

test('the dialog of an address exports the marked span of its camera, and leaves the file to the web service', async () => {
  const { start } = searchBy([1]);
  const span = { start: start + 2 * MINUTE, end: start + 3 * MINUTE };
  const videoExport = { systemId: TEST_ROOM, cameraIds: [1], ...span, format: 'mov' };
  const { demo, page } = await openClient({
    recorders: ['testRoom'],
    address: searchBy([1], { videoExport }).address,
  });
  const { name, bytes } = await saveExport(page);
  expect(name).toMatch(/^Camera 1-.+\.mov$/);
  const { duration, frames } = await readVideoFile(bytes);
  // One digit means within 0.05 seconds of a minute.
  expect(duration).toBeCloseTo(60, 1);
  expect(frames[0]?.taken).toBe(span.start);
  // The span includes its start but not its end, so a frame taken exactly at the end would be one
  // too many.
  expect(frames.filter(({ taken }) => taken < span.start || taken >= span.end)).toEqual([]);

  await page.goto('about:blank');
  await expect.poll(() => demo.openSearches()).toMatchObject({ search: 0, metadata: 0 });
  // Leaving the page ends its searches, but the export that the browser has fetched stays open at
  // the service.
  expect(demo.openExports()).toBe(1);
});

test('without marks, all cameras of the search are exported from its start to its end', async () => {
  const { start, address } = searchBy([1, 2, 3]);
  const { page } = await openClient({ recorders: ['testRoom'], address });
  await page.getByRole('button', { name: 'Quick Export' }).click();
  const { name, bytes } = await saveExport(page);
  expect(name).toMatch(/^Export-.+\.zip$/);
  const files = unzipSync(bytes);
  expect(Object.keys(files)).toEqual(['Camera 1.mp4', 'Camera 2.mp4', 'Camera 3.mp4']);
  for (const file of Object.values(files)) {
    const { duration, frames } = await readVideoFile(file);
    // The ten minutes of the search, in seconds, for each of the three cameras.
    expect(duration).toBeCloseTo(600, 1);
    expect(frames[0]).toMatchObject({ place: 0, taken: start });
  }
});

test('what an address has lost can be read before its export dialog opens, and a file that nobody fetches ends with the page', async () => {
  // Has no start or end, unlike the first test, since only the order of the dialogs and the fate
  // of the export matter here.
  const videoExport = { systemId: TEST_ROOM, cameraIds: [1] };
  const { demo, page } = await openClient({
    recorders: ['testRoom'],
    address: searchBy([1, 99], { videoExport }).address,
  });
  // Camera 99 is the source that was left out. The message must be readable and closed by the user
  // before the export dialog appears.
  await page.getByText('Some sources were left out of this search.').waitFor();
  await page.locator('#metaBar').getByRole('button', { name: 'Camera 1' }).waitFor();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  const dialog = page.getByRole('dialog', { name: 'Export Video' });
  await dialog.getByRole('button', { name: 'Export', exact: true }).click();
  await dialog.getByRole('link').waitFor();
  expect(demo.openExports()).toBe(1);
  // Nobody has followed the link, so leaving the page must end the export, in contrast to the one
  // fetched above.
  await page.goto('about:blank');
  await expect.poll(() => demo.openExports()).toBe(0);
});
