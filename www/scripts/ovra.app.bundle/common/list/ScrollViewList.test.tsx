/*
 * Draws `ScrollViewList` in a scroll area 640 pixels high and checks which rows it draws and
 * reports, how high they are, and where it scrolls. Real layout decides the results, so the
 * numbers follow from the viewport: a 16:9 picture 320 pixels wide makes a row of 180. Scroll
 * events, resizes and smooth scrolling take effect later, which is why most expectations poll.
 */
import { range } from 'es-toolkit';
import type { ComponentProps } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { fakeScreen } from '../../../../../test/browser/fakePhone';
import { render } from '../../../../../test/browser/render';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import { Camera } from '../../types/Camera';
import { Scrollbars } from '../components/Scrollbars';
import { type ScrollViewEntry, ScrollViewList } from './ScrollViewList';

// Store, screen and viewport outlive a test, and several tests below set another viewport.
beforeEach(async () => {
  ApplicationActions.resetAllData();
  fakeScreen(320, 640);
  await page.viewport(320, 640);
});

const server = new KZWEB2.Server(new KZWEB2.Service('http://site.example'), 'Depot', '1', false);
/**
 * The default stands in for an undefined resolution alone. An empty object gets through to the
 * camera as one that tells no size. The content is the key, so the text of a row tells which one
 * it is.
 */
function toEntry(index: number, resolution = { width: 1280, height: 720 }): ScrollViewEntry {
  const source = Object.assign(new KZWEB2.Camera(server, index), { resolution });
  return { key: `camera-${index}`, source: [{ camera: new Camera(source) }], content: ({ key }) => key };
}
const entries = (count: number) => range(count).map((index) => toEntry(index));

const inArea = (props: Omit<ComponentProps<typeof ScrollViewList>, 'id'>) => (
  <div style={{ position: 'relative', height: 640 }}>
    <Scrollbars className="area">
      <ScrollViewList id="live" {...props} />
    </Scrollbars>
  </div>
);
const area = () => document.querySelector('.area') as HTMLElement;
const rows = () => [...document.querySelectorAll('li')];
const shownKeys = () => rows().map(({ textContent }) => textContent);

test('the rows to load are drawn, and told at the beginning, at every scroll and when there are others', async () => {
  const onVisibleRowsChanged = vi.fn();
  const { redraw } = render(inArea({ items: entries(100), onVisibleRowsChanged }));
  // 640 / 180 is a little over 3.5, so rows 0 to 3 are on the screen. Three more are loaded in
  // advance, which makes 0 to 6.
  await expect.poll(() => onVisibleRowsChanged.mock.lastCall).toEqual([range(7), range(4)]);
  expect(shownKeys()).toEqual(range(7).map((index) => `camera-${index}`));

  area().scrollTop = 180 * 50;
  // Rows 50 to 53 are on the screen, and three on either side of them are loaded: 47 to 56.
  await expect.poll(() => onVisibleRowsChanged.mock.lastCall).toEqual([range(47, 57), range(50, 54)]);
  expect(shownKeys()).toEqual(range(47, 57).map((index) => `camera-${index}`));

  redraw(inArea({ items: entries(2), onVisibleRowsChanged }));
  await expect.poll(() => onVisibleRowsChanged.mock.lastCall).toEqual([range(2), range(2)]);
});

// The shorter side of the window counts as the width: 360 * 9 / 16 is 202.5 either way up. The
// upright picture would be 500 * 1280 / 720, about 889 pixels high, and is cut to the 640 of the
// area.
test.each([
  { what: 'in portrait', window: [360, 640], height: 202.5 },
  { what: 'as in portrait on a phone that is turned', window: [640, 360], height: 202.5 },
  { what: 'at least as high as the owner wants', window: [360, 640], rowHeight: 300, height: 300 },
  {
    what: 'only as high as what is seen of the list',
    window: [500, 700],
    resolution: { width: 720, height: 1280 },
    height: 640,
  },
  { what: 'wide where the camera tells nothing', window: [320, 640], resolution: {}, height: 180 },
])(
  'a row is as high as the picture: $what',
  async ({ window: [width = 0, height = 0], rowHeight, ...row }) => {
    await page.viewport(width, height);
    render(inArea({ items: [toEntry(1, row.resolution as never)], rowHeight }));
    expect(rows()[0]?.getBoundingClientRect().height).toBeCloseTo(row.height, 1);
  },
);

test('a row stays as high as what is seen of the list while a bar takes room from it, or gives it back', async () => {
  await page.viewport(500, 700);
  render(inArea({ items: [toEntry(1, { width: 720, height: 1280 })] }));
  const frame = area().parentElement;
  for (const height of [500, 600]) {
    // The window keeps its size here, so no resize event helps: the new limit has to come from the
    // measured area.
    frame?.style.setProperty('height', `${height}px`);
    await expect.poll(() => rows()[0]?.getBoundingClientRect().height).toBe(height);
  }
});

test('a wanted row is scrolled to, and one that does not exist is not', async () => {
  const scrollComplete = vi.fn();
  const header = <p style={{ height: 50 }} />;
  // With 100 rows the last index is 99, so `glide` returns before it scrolls.
  const { redraw } = render(inArea({ items: entries(100), scrollIndex: 100, scrollComplete }));
  redraw(inArea({ items: entries(100), header, scrollIndex: 1, scrollComplete }));
  // 50 for the header and 180 for row 0. The way is shorter than three screens and may be a smooth
  // one, so the position is polled.
  await expect.poll(() => area().scrollTop).toBe(230);
  expect(scrollComplete).toHaveBeenCalled();
  redraw(inArea({ items: entries(100), header, scrollIndex: 80, scrollComplete }));
  // More than three screens away the list jumps at once, so nothing has to be waited for.
  expect(area().scrollTop).toBe(50 + 180 * 80);
});

test('a window of another size leaves the same row on top', async () => {
  render(inArea({ items: entries(100) }));
  area().scrollTop = 180 * 50.5;
  await expect.poll(shownKeys).toContain('camera-50');
  await page.viewport(640, 640);
  // Halfway into row 50 before and after, though rows have grown from 180 to 360 pixels. The old
  // offset of 9090 would now lie in row 25.
  await expect.poll(() => area().scrollTop).toBe(360 * 50.5);
  await expect.poll(shownKeys).toContain('camera-50');
});
