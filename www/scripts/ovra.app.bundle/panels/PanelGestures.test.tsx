/*
 * Touches, wheel turns and keys go to a single panel, and what it reports is compared with exact
 * numbers. `Panel` keeps the region in its state and hands it back as `roi`, so each step of a
 * gesture starts from what the step before has given. Taps and holds gather in `log`, regions in
 * `regions`. A region counts in ten-thousandths of the picture, so a pixel of the 400 is worth 25
 * units of the whole picture and 12.5 once it is enlarged twice.
 */
import type { ROI } from '@brinmoor/renderer';
import { useState } from 'react';
import { flushSync } from 'react-dom';
import { beforeAll, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { finger } from '../../../../test/browser/finger';
import { render } from '../../../../test/browser/render';
import { PanelGestures } from './PanelGestures';
import { preloadZoom } from './useZoom';

beforeAll(preloadZoom);

type Place = { x: number; y: number };
type PanelProps = { start?: ROI; log: string[]; regions: ROI[] };

function Panel({ start, log, regions }: PanelProps) {
  const [roi, setRoi] = useState(start);
  const onRoiChange = (next: ROI) => {
    regions.push(next);
    flushSync(() => setRoi(next)); // a store draws as promptly
  };
  return (
    <div style={{ position: 'fixed', inset: 0, width: 400, height: 400 }}>
      <PanelGestures
        groupId="search"
        slot={0}
        roi={roi}
        enablePinchToZoom
        onTap={() => log.push('tap')}
        onTapHold={() => log.push('hold')}
        onRoiChange={onRoiChange}
      >
        {null}
      </PanelGestures>
    </div>
  );
}

/** A panel of 400 x 400 pixels in the corner of the window, and what it reports. */
function renderPanel(start?: ROI) {
  // The panel goes on filling both arrays after they are returned, so a test reads them again
  // instead of keeping a copy.
  const log: string[] = [];
  const regions: ROI[] = [];
  render(<Panel start={start} log={log} regions={regions} />);
  return { log, regions, button: page.getByRole('button').element() };
}

const at = (x: number, y = 200): Place => ({ x, y });
const region = (left: number, top: number, side: number) => ({ left, top, width: side, height: side });

test('taps, holds, right clicks and the Enter key are told apart from fingers that move', async () => {
  const { log, button } = renderPanel();
  await finger.tap(button);
  await finger.drag(button, { x: 60, y: 0 });
  await finger.hold(button);
  await userEvent.click(button, { button: 'right' });
  button.focus();
  await userEvent.keyboard('{Enter}');
  // The drag of 60 pixels leaves no entry: the list goes from the tap straight to the two holds,
  // by finger and by right click.
  expect(log).toEqual(['tap', 'hold', 'hold', 'tap']);
});

test('two fingers zoom the picture, and the one that stays goes on moving it', async () => {
  const { log, regions } = renderPanel();
  await finger.down(at(150));
  await finger.down(at(150), at(250));
  // The distance grows from 100 to 200 pixels around x = 200, so half the picture stays in view: a
  // side of 5000, with 2500 left over on either side.
  await finger.move(at(100), at(300));
  await expect.poll(() => regions.at(-1)).toEqual(region(2500, 2500, 5000));

  await finger.liftSecond(at(300));
  // The first finger goes from 100 to 180. 80 of 400 pixels are a fifth of the 5000 in view, so
  // the left edge falls by 1000 to 1500.
  await finger.move(at(180));
  await expect.poll(() => regions.at(-1)).toEqual(region(1500, 2500, 5000));
  await finger.up();
  expect(log).toEqual([]);
});

test('a finger moves a zoomed picture until the window loses the focus', async () => {
  const { log, regions } = renderPanel(region(2500, 2500, 5000));
  await finger.slide(at(200), at(240, 240));
  await expect.poll(() => regions).toEqual([region(2000, 2000, 5000)]);

  window.dispatchEvent(new Event('blur'));
  await finger.move(at(300));
  await finger.up();
  await finger.slide(at(100), at(60));
  // Just one more region may have come: the move to 300 after the blur counts for nothing, and the
  // new slide of 40 pixels to the left adds 500 to the left edge.
  await expect.poll(() => regions.slice(1)).toEqual([region(2500, 2000, 5000)]);
  await finger.up();
  expect(log).toEqual([]);
});

test('keys zoom and move the picture', async () => {
  const { regions } = renderPanel();
  await userEvent.keyboard('{ArrowLeft}+'); // whatever has the focus
  // The arrow finds the whole picture in view and reports nothing; the plus key leaves 10000 /
  // 1.25 = 8000 in view, centred.
  await expect.poll(() => regions).toEqual([region(1000, 1000, 8000)]);
  await userEvent.keyboard('{ArrowRight}');
  // An arrow moves by a tenth of what is in view, here 800.
  await expect.poll(() => regions.at(-1)).toEqual(region(1800, 1000, 8000));
});

test.each([
  { by: 'one notch', turns: [{ deltaY: -100 }] },
  { by: 'a notch that is told in lines', turns: [{ deltaY: -3, deltaMode: WheelEvent.DOM_DELTA_LINE }] },
  { by: 'a notch with Ctrl', turns: [{ deltaY: -100, ctrlKey: true }] },
  { by: 'the small steps of a trackpad', turns: Array<WheelEventInit>(10).fill({ deltaY: -10 }) },
])(
  '$by enlarges the picture by a quarter where the pointer is, once in an animation frame',
  async ({ turns }) => {
    const { regions, button } = renderPanel();
    const place = { clientX: 400, clientY: 0 };
    // All turns are sent without a pause, so the ten small ones fall into the same frame and must
    // add up to one region.
    for (const turn of turns) button.dispatchEvent(new WheelEvent('wheel', { ...place, ...turn }));
    await expect.poll(() => regions).toHaveLength(1);
    const { left, top, width } = regions[0] ?? region(0, 0, 0);
    expect(width / 8000).toBeCloseTo(1, 2);
    // The pointer is in the upper right corner, so the right edge has to stay at 10000 and the top
    // at 0 while the width shrinks to about 8000.
    expect((left + width) / 10_000).toBeCloseTo(1, 2);
    expect(top).toBe(0);
  },
);
