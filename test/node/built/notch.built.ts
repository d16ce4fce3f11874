/** Lays phones with a notch on their side: their content is narrower than the window that style sheets ask for. */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { addDemo } from './addDemo';
import { build } from './build';
import { button, openPage, title } from './user';

/** The playback buttons of a search, from left to right. */
const BUTTONS = ['Previous recording', 'Back ten seconds', 'Pause', 'Forward ten seconds', 'Next recording'];

/** What the notch takes on either side, and the line below by which the phone is steered. */
async function layOnSide(page: Page, width: number, height: number, notch: number): Promise<void> {
  const devTools = await page.context().newCDPSession(page);
  const insets = { left: notch, right: notch, bottom: 21 };
  await devTools.send('Emulation.setSafeAreaInsetsOverride', { insets });
  await page.setViewportSize({ width, height });
}

/** Where the buttons begin and end, from left to right. */
async function readEdges(page: Page): Promise<number[]> {
  const boxes = await Promise.all(BUTTONS.map((name) => button(page, name).boundingBox()));
  return boxes.flatMap((box) => (box ? [box.x, box.x + box.width] : []));
}

test.each([
  { width: 852, height: 393, notch: 59 },
  { width: 844, height: 390, notch: 47 },
  { width: 812, height: 375, notch: 50 },
])(
  'beside a notch of $notch pixels it is as black as the notch, and all buttons of a search are whole',
  async ({ width, height, notch }) => {
    const { page } = await addDemo(build, { hangingRecorders: 0 }, { platform: 'iOS' });
    await layOnSide(page, width, height, notch);
    const photograph = (x: number, y: number) =>
      page.screenshot({ clip: { x, y, width: notch, height: 20 } });
    const seeBlack = async () => {
      const black = await photograph(0, 10); // beside the tool bar
      for (const x of [0, width - notch, width / 2]) expect(await photograph(x, height - 20)).toEqual(black);
    };
    await openPage(page, 'Live');
    await seeBlack();
    await button(page, 'Change Layout').click();
    await title(page, 'Layouts').waitFor();
    expect(await photograph(0, height - 20)).not.toEqual(await photograph(0, 10)); // the list has its own ground
    await button(page, 'Back').click();
    await button(page, 'Search').click();
    await button(page, 'Pause').waitFor();
    await seeBlack();

    const edges = [notch, ...(await readEdges(page)), width - notch];
    expect(edges).toHaveLength(2 + 2 * BUTTONS.length);
    expect(edges).toEqual(edges.toSorted((one, other) => one - other));
  },
);
