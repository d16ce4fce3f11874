import type { Page } from 'playwright';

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
