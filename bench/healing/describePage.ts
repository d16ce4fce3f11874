import type { Page } from 'playwright';

/** What differs between two visits of a page that both find everything in order. */
const PASSING: readonly [RegExp, string][] = [
  [/\bhttps?:\/\/[\w.:]+\//g, ''],
  [/\b\d{4}-\d\d-\d\d\b|\b\d\d?\/\d\d?\/\d{4}\b/g, 'DATE'],
  [/\b\d\d?:\d\d(:\d\d)?( [AP]M)?/g, 'TIME'],
  [/[\d.]+ fps/g, 'fps'],
  [/Connecting…|Disconnected by user\./g, 'not connected'], // what hangs is now the one and now the other
  [/System alerts: \d+/g, 'System alerts'], // these tell what was, and stay until the user has read them
];

/** What a page says and shows, line by line: its texts, how many still pictures it has, and which panels play. */
export async function describePage(page: Page): Promise<string[]> {
  const texts = await page.locator('body').ariaSnapshot({ timeout: 30_000 });
  const pictures = await page.evaluate<number>(
    `[...document.querySelectorAll('main img')].filter(({ naturalWidth }) => naturalWidth > 0).length`,
  );
  const panels = await page.evaluate<string[]>('watchPanels()');
  const read = PASSING.reduce((text, [passing, word]) => text.replaceAll(passing, word), texts);
  const lines = read.split('\n').map((line) => line.trim().replace(/:$/, ''));
  // An empty field has its placeholder as a line of its own, once somebody has been there.
  return [...lines.filter((line) => !line.startsWith('- /placeholder')), `${pictures} pictures`, ...panels];
}

/** The lines that only one of two descriptions has. Those that shouldn't be there come first: they tell more. */
export function compareDescriptions(wanted: readonly string[], seen: readonly string[]): string[] {
  const added = subtract(seen, wanted).map((line) => `+ ${line}`);
  return [...added, ...subtract(wanted, seen).map((line) => `− ${line}`)];
}

function subtract(lines: readonly string[], others: readonly string[]): string[] {
  const left = [...others];
  return lines.filter((line) => {
    const index = left.indexOf(line);
    if (index === -1) return true;
    left.splice(index, 1);
    return false;
  });
}
