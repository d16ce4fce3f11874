import { readFile } from 'node:fs/promises';
import { createCanvas, loadImage } from '@napi-rs/canvas';
import type { Locator, Page } from 'playwright';
import { expect } from 'vitest';
import { frameNumberAt, readFrameNumber } from '../../../demo/frameNumbers';
import { dialog, PATIENCE, row } from './browserClient';
import { checkAccessibility } from './checkAccessibility';
import { button } from './user';

// What somebody does who looks for a recording in the browser client.

export type Span = { start: Date; end: Date };

export const until = (look: () => unknown) => expect.poll(look, PATIENCE);

export const bar = (page: Page) => page.getByRole('region', { name: 'Search bar' });
export const pointer = (page: Page) => page.getByRole('slider', { name: 'Time' });

/** Searches by the clock of the recorder, which is that of Greenwich. */
export async function search(page: Page, cameras: readonly string[], { start, end }: Span): Promise<void> {
  await page.getByRole('group', { name: 'Mode' }).getByRole('button', { name: 'Search' }).click();
  for (const camera of cameras) await row(page, camera).click();
  await bar(page).getByLabel('Server time').check();
  for (const [name, time] of Object.entries({ Start: start, End: end })) {
    const [date = '', clock = ''] = time.toISOString().split('T');
    await bar(page).getByLabel(`${name} date`).fill(date);
    await bar(page).getByLabel(`${name} time`).fill(clock.slice(0, 5));
  }
  await bar(page).getByRole('button', { name: 'Search' }).click();
  await pointer(page).waitFor();
}

/** Reads what the client writes of the recorder's clock, in milliseconds since 1970. */
export const readTime = (text: string): number => Date.parse(`${text} UTC`);

/** The number of the frame in a panel, which leaves bars around the picture. */
export async function readFrame(shown: Locator): Promise<number> {
  const take = (canvas: { toDataURL(): string }) => canvas.toDataURL();
  const image = await loadImage(await shown.locator('canvas').evaluate(take));
  const scale = Math.min(image.width / 640, image.height / 360);
  const [width, height] = [640 * scale, 360 * scale];
  const context = createCanvas(width, height).getContext('2d');
  context.drawImage(image, (width - image.width) / 2, (height - image.height) / 2);
  return readFrameNumber(context.getImageData(0, 0, Math.floor(width), Math.floor(height)));
}

export const isOfSecond = (number: number, time: number): boolean =>
  number >= frameNumberAt(time, 15) && number <= frameNumberAt(time + 999, 15);

/** A place on the rows, from 0 at the start to 1 at the end. */
export async function placeOn(page: Page, share: number) {
  const box = await page.getByRole('img', { name: 'Recordings' }).boundingBox();
  if (!box) throw new Error('There are no rows.');
  return { x: box.x + share * box.width, y: box.y + box.height / 2 };
}

export async function save(page: Page, link: Locator): Promise<Buffer> {
  const [download] = await Promise.all([page.waitForEvent('download', PATIENCE), link.click()]);
  return readFile(await download.path());
}

/** Exports what lies between the marks, and gives what the link leads to, with the span that the dialog has named. */
export async function exportMarked(page: Page) {
  await button(page, 'Export and Download Video').click();
  const asked = dialog(page, 'Export Video');
  await asked.waitFor();
  await checkAccessibility(page);
  const [start = '', end = ''] = await asked.getByRole('definition').allTextContents();
  await asked.getByRole('button', { name: 'Export' }).click();
  await asked.getByRole('link').waitFor(PATIENCE);
  await checkAccessibility(page);
  const question = page.waitForEvent('dialog', PATIENCE);
  page.evaluate('location.reload()').catch(() => {}); // it waits for the answer
  await (await question).dismiss();
  const file = await save(page, asked.getByRole('link'));
  return { file, start: readTime(start), end: readTime(end) };
}
