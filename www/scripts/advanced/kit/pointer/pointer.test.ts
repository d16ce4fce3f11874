/*
 * Drives moving and resizing with mouse, finger and keyboard, and compares where the box ends up.
 * Each test takes a fresh box from `showBox` and reads its left, top, width and height through
 * `place`, polled where the input may take effect later. What is made under the box's `signal` has
 * to vanish when that is aborted after the test.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { dragWithMouse, finger, middleOf } from '../../../../../test/browser/finger';
import { keepInWindow, makeMovable } from './makeMovable';
import { makeResizable, type Resizing } from './makeResizable';

/** A box of 200 x 100 pixels at 50, 50, with a title to take it by. */
function showBox() {
  const box = document.createElement('section');
  box.innerHTML = '<h2 style="height: 40px; margin: 0">Presets <button>Close</button></h2>';
  box.style.cssText = 'position: fixed; left: 50px; top: 50px; width: 200px; height: 100px';
  document.body.append(box);
  const leaving = new AbortController();
  // The abort has to come before the check, which looks through the whole document: an outline
  // that stands outside of the box wouldn't go with `box.remove()`.
  onTestFinished(() => {
    leaving.abort();
    box.remove();
    expect(document.querySelectorAll('.resizeHandle, .resizeOutline')).toHaveLength(0);
  });
  const title = box.querySelector('h2') as HTMLElement;
  const place = () => [box.offsetLeft, box.offsetTop, box.offsetWidth, box.offsetHeight];
  return { box, title, place, signal: leaving.signal };
}

test.each([
  { by: 'mouse', drag: dragWithMouse },
  { by: 'finger', drag: finger.drag },
])('a box is moved by its title with the $by, and no further than the window', async ({ drag }) => {
  const { box, title, place, signal } = showBox();
  const onEnd = vi.fn();
  const onClick = vi.fn();
  makeMovable(box, { handle: title, onEnd, signal });
  title.addEventListener('click', onClick);

  // 50 + 30 = 80 and 50 + 20 = 70. The second drag asks for 80 - 100 = -20 and 70 - 85 = -15, so
  // both stop at 0.
  await drag(title, { x: 30, y: 20 });
  await expect.poll(place).toEqual([80, 70, 200, 100]);
  await drag(title, { x: -100, y: -85 });
  await expect.poll(place).toEqual([0, 0, 200, 100]);

  // Neither drag may reach the title as a click, but a plain click after them must.
  expect(onEnd).toHaveBeenCalledTimes(2);
  expect(onClick).not.toHaveBeenCalled();
  await userEvent.click(title);
  expect(onClick).toHaveBeenCalledOnce();
});

test('a window that has become smaller gets the title back', () => {
  const { box, title, place } = showBox();
  box.style.left = '5000px';
  keepInWindow(box, title);
  // Read without polling, so `keepInWindow` has to act at once. Only the left changes: the
  // window's width less the box's 200.
  expect(place()).toEqual([document.documentElement.clientWidth - 200, 50, 200, 100]);
});

test.each([
  { reason: 'Escape', end: () => userEvent.keyboard('{Escape}') },
  { reason: 'a lost pointer', end: () => finger.lose() },
])('$reason puts the box back, and what comes after it moves nothing', async ({ end }) => {
  const { box, title, place, signal } = showBox();
  const onEnd = vi.fn();
  makeMovable(box, { handle: title, onEnd, signal });
  const { x, y } = middleOf(title);

  await finger.down({ x, y });
  await finger.move({ x: x + 30, y });
  await expect.poll(place).toEqual([80, 50, 200, 100]);
  // What is broken off goes from 80 back to 50, yet still counts as an end: `onEnd` comes once,
  // and the later move and release add none.
  await end();
  await expect.poll(place).toEqual([50, 50, 200, 100]);
  await finger.move({ x: x + 60, y }).catch(() => undefined); // the browser knows no finger any more after its loss
  await finger.up().catch(() => undefined);

  expect(place()).toEqual([50, 50, 200, 100]);
  expect(onEnd).toHaveBeenCalledOnce();
  const onClick = vi.fn();
  title.addEventListener('click', onClick);
  await userEvent.click(title);
  expect(onClick).toHaveBeenCalledOnce();
});

const edgesOf = (): Resizing['edges'] => ({
  right: { label: 'Width', limits: () => [160, 300] },
  bottom: { label: 'Height', limits: () => [80, 400] },
});

test('an edge changes one side, the corner both, and neither goes beyond the limits', async () => {
  const { box, place, signal } = showBox();
  const onEnd = vi.fn();
  makeResizable(box, { edges: edgesOf(), onEnd, signal });
  // Relies on the order of the handles in the box: right, bottom, then the corner.
  const [right, bottom, corner] = box.querySelectorAll('.resizeHandle');

  // The right edge ignores the 90 pixels downwards: 200 + 40 = 240. The bottom asks for 100 - 90 =
  // 10 and stops at 80. The corner asks for 240 + 200 = 440 and gets 300, while 80 + 50 = 130 is
  // within the limits.
  await dragWithMouse(right as Element, { x: 40, y: 90 });
  await expect.poll(place).toEqual([50, 50, 240, 100]);
  expect(onEnd).toHaveBeenLastCalledWith({ width: 240, height: 100 });
  await dragWithMouse(bottom as Element, { x: 0, y: -90 });
  await expect.poll(place).toEqual([50, 50, 240, 80]);
  await dragWithMouse(corner as Element, { x: 200, y: 50 });
  await expect.poll(place).toEqual([50, 50, 300, 130]);
  expect(onEnd).toHaveBeenCalledTimes(3);
});

test('with an outline the element keeps its size until the end', async () => {
  const { box, place, signal } = showBox();
  const onStep = vi.fn();
  makeResizable(box, { edges: { right: edgesOf().right }, outline: 'leftResizeHelper', onStep, signal });
  const edge = box.querySelector('.resizeHandle') as Element;
  const { x, y } = middleOf(edge);

  await finger.down({ x, y });
  await finger.move({ x: x + 50, y });
  // Only the outline shows 200 + 50 = 250 during the drag; the box follows on release, without any
  // `onStep`.
  await expect.poll(() => document.querySelector<HTMLElement>('.leftResizeHelper')?.offsetWidth).toBe(250);
  expect(place()).toEqual([50, 50, 200, 100]);
  await finger.up();

  await expect.poll(place).toEqual([50, 50, 250, 100]);
  expect(onStep).not.toHaveBeenCalled();
  expect(document.querySelector('.leftResizeHelper')).toBeNull();
});

test('the arrow keys move an edge, which tells its size and how far it goes', async () => {
  const { box, place, signal } = showBox();
  const onEnd = vi.fn();
  makeResizable(box, { edges: { right: edgesOf().right }, onEnd, signal });
  const edge = box.querySelector('[role=separator]') as HTMLElement;
  edge.focus();

  await userEvent.keyboard('{ArrowRight}');
  expect(place()).toEqual([50, 50, 216, 100]);
  expect(onEnd).toHaveBeenCalledWith({ width: 216, height: 100 });
  // ArrowDown means nothing to a width and is passed over. End asks for the largest safe integer,
  // which the limits cut to 300, and a further step of 16 stays there.
  await userEvent.keyboard('{ArrowDown}{End}{ArrowRight}');

  expect(place()).toEqual([50, 50, 300, 100]);
  expect(edge.ariaValueNow).toBe('300');
  expect(edge.ariaValueMax).toBe('300');
  expect(edge.ariaOrientation).toBe('vertical');
});
