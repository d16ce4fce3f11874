import type { Page } from 'playwright';
import { dragWithFinger } from './finger';

// What the pages of the mobile client show on which recordings are searched and played.

const HOUR = 3_600_000;

/** The time that is played, in milliseconds since 1970. Where it is the recorder's, it names its zone. */
export async function readTime(page: Page): Promise<number> {
  const text = await page.getByRole('button', { name: / \(.+ GMT\)$/ }).innerText();
  const [, day = '', rest = '', offset = ''] = text.match(/(\w+ \d+),(.*) \((.+) GMT\)/) ?? [];
  return Date.parse(`${day}, ${rest} UTC`) - Number(offset) * HOUR;
}

/** What the clock shows from which on is searched, as if it were that of Greenwich. */
export const readStart = async (page: Page): Promise<number> =>
  Date.parse(`${await page.getByText(/^\d+\/\d+\/\d+ \d+:\d+ [AP]M$/).innerText()} UTC`);

/** Where the timeline stands, in milliseconds since 1970. */
export const readPosition = async (page: Page): Promise<number> =>
  Number(await page.getByRole('slider').getAttribute('aria-valuenow'));

/** Drags the timeline by so many pixels, and gives the time at which it stands then. */
export async function dragTimeline(page: Page, distance: number): Promise<number> {
  const { x = 0, y = 0, width = 0, height = 0 } = (await page.getByRole('slider').boundingBox()) ?? {};
  const middle = { x: x + width / 2, y: y + height / 2 };
  await dragWithFinger(page, middle, { ...middle, x: middle.x + distance });
  return readPosition(page);
}
