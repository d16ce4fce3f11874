/*
 * Plays mouse and finger gestures on a small page and checks which cargo lands on which panel, or
 * that none does. Each test builds its own page with `showPage`, which nests one drag source in
 * another and makes both panels drop targets that write to `drops`. What the page registers hangs
 * on one signal, which is aborted when the test ends. That clean-up also fails a test that leaves
 * a drag image or a marking class behind.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { finger, middleOf, mouse } from '../../../../../test/browser/finger';
import type { Cargo } from './Cargo';
import { makeDropTarget } from './dropTargets';
import { makeDragSource } from './makeDragSource';

/** A list that scrolls, with a system that holds two cameras, and two panels at its right. */
function showPage() {
  const page = document.createElement('div');
  page.innerHTML = `
    <div class="list" style="position: fixed; left: 0; top: 0; width: 200px; height: 100px; overflow: auto">
      <div class="system" style="height: 1000px">
        <p class="camera" style="height: 40px; margin: 0" id="gate">Gate</p>
        <p class="camera off" style="height: 40px; margin: 0">Dock</p>
      </div>
    </div>
    <div class="panel" style="position: fixed; left: 250px; top: 0; width: 100px; height: 100px"><b>One</b></div>
    <div class="panel" style="position: fixed; left: 350px; top: 0; width: 100px; height: 100px"></div>`;
  document.body.append(page);
  const leaving = new AbortController();
  const { signal } = leaving;
  onTestFinished(() => {
    leaving.abort();
    page.remove();
    expect(document.querySelector('.dragImage, .dropTarget, .dragging')).toBeNull();
  });

  const find = (selector: string) => page.querySelector(selector) as HTMLElement;
  const list = find('.list');
  // The element itself poses as the audio input, so that a drop can tell by the class name what
  // was dragged.
  const cargoOf = (element: HTMLElement) => ({ kind: 'audioInput', input: element }) as unknown as Cargo;
  const onEnd = vi.fn();
  makeDragSource(
    list,
    (pressed) => {
      const element = pressed.closest<HTMLElement>('.camera');
      // Finding nothing for the camera that is off leaves the press to the source around the list.
      return element && !element.matches('.off') ? { element, cargo: cargoOf(element), onEnd } : undefined;
    },
    { isInList: true, signal },
  );
  // Whatever is pressed, this outer source offers the whole list. It has no `onEnd`, so the spy
  // counts only drags of the inner source.
  makeDragSource(page, () => ({ element: list, cargo: cargoOf(list) }), { isInList: true, signal });

  const drops: string[] = [];
  for (const [index, panel] of page.querySelectorAll('.panel').entries()) {
    const onDrop = (cargo: Cargo) =>
      drops.push(`${index} ${'input' in cargo && (cargo.input as unknown as Element).className}`);
    makeDropTarget(panel, { accepts: () => true, onDrop }, signal);
  }
  return { list, find, drops, onEnd };
}

test.each([
  { by: 'mouse', hand: mouse },
  { by: 'finger', hand: finger },
])('a camera dragged with the $by lands where the pointer is, under a pale copy', async ({ hand }) => {
  const { find, drops, onEnd } = showPage();
  const { x, y } = middleOf(find('#gate'));
  const image = () => document.querySelector<HTMLElement>('.dragImage');

  await hand.down({ x, y });
  // Goes sideways first, because in a list a finger that moves up or down scrolls instead of
  // dragging.
  await hand.move({ x: x + 50, y });
  // The first panel reaches from 250 to 350 across and from 0 to 100 down, so 340, 60 lies in it.
  await hand.move({ x: 340, y: 60 });
  await expect.poll(() => find('.panel').matches('.dropTarget')).toBe(true);
  expect(image()?.style.opacity).toBe('0.25');
  expect(image()?.parentElement).toBe(document.body);
  // The copy is on the page at this moment. Had it kept its id, there would be two such elements.
  expect(document.querySelectorAll('#gate')).toHaveLength(1);
  await hand.up({ x: 340, y: 60 });

  await expect.poll(() => drops).toEqual(['0 camera']);
  expect(onEnd).toHaveBeenCalledOnce();
  expect(image()).toBeNull();
});

test('where the inner source declines, the outer one is dragged', async () => {
  const { find, drops } = showPage();
  const { x, y } = middleOf(find('.off'));
  await mouse.down({ x, y });
  // At 400 across the pointer is over the second panel, which begins at 350, hence the index 1 in
  // the drop.
  await mouse.move({ x: 400, y: 50 });
  await mouse.up({ x: 400, y: 50 });
  await expect.poll(() => drops).toEqual(['1 list']);
});

test('a finger that goes up scrolls the list and drags nothing', async () => {
  const { list, find, drops, onEnd } = showPage();
  const { x, y } = middleOf(find('#gate'));
  await finger.down({ x, y: y + 30 });
  // The finger rises 40 pixels in all and drifts only 10 to the side, which makes the movement a
  // scroll.
  for (const way of [10, 20, 30, 40]) await finger.move({ x: x + way / 4, y: y + 30 - way });
  await expect.poll(() => list.scrollTop).toBeGreaterThan(0);
  expect(document.querySelector('.dragImage')).toBeNull();
  await finger.up();
  expect(drops).toEqual([]);
  expect(onEnd).not.toHaveBeenCalled();
});

test.each([
  { reason: 'Escape', end: () => userEvent.keyboard('{Escape}') },
  { reason: 'a lost pointer', end: () => finger.lose() },
  { reason: 'a second finger', end: () => finger.down({ x: 300, y: 50 }, { x: 300, y: 90 }) },
  { reason: 'the removal of the source', end: () => document.querySelector('#gate')?.remove() },
])('$reason ends a drag without a drop', async ({ end }) => {
  const { find, drops, onEnd } = showPage();
  const { x, y } = middleOf(find('#gate'));
  await finger.down({ x, y });
  await finger.move({ x: x + 50, y });
  await finger.move({ x: 300, y: 50 });
  // Waits until the panel is marked, so that there is a target that would take the cargo.
  // Otherwise the lack of a drop would prove nothing.
  await expect.poll(() => find('.panel').matches('.dropTarget')).toBe(true);
  await end();
  // An ended drag still reports its end, exactly once, though it skips the drop.
  await expect.poll(() => onEnd.mock.calls).toHaveLength(1);
  await finger.up().catch(() => undefined); // the browser knows no finger any more after its loss
  // Checked after the finger is lifted over the panel, since a late release mustn't drop anything
  // either.
  expect(drops).toEqual([]);
});
