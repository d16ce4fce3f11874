/*
 * Checks which gestures reach a panel when both it and an overlay inside it recognize them. Events
 * are collected by name in `seen`, so that one told twice, or a click left over from a hold, shows
 * up as a surplus entry.
 */
import { expect, onTestFinished, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { finger, middleOf, mouse } from '../../../../../test/browser/finger';
import { onPress } from './onPress';
import { recognizeGestures } from './recognizeGestures';

/** A panel with an overlay in it. Both recognize gestures, and the names of what reaches the panel are collected. */
function showPanel() {
  const panel = document.createElement('div');
  panel.innerHTML = '<p style="width: 200px; height: 100px"></p>';
  document.body.append(panel);
  const overlay = panel.firstElementChild as HTMLElement;
  const leaving = new AbortController();
  onTestFinished(() => {
    leaving.abort();
    panel.remove();
  });
  // A press reaches the overlay's recognizer first, which marks it as seen; the panel's then
  // passes it over. Without that mark each tap would be listed twice.
  recognizeGestures(overlay, leaving.signal);
  recognizeGestures(panel, leaving.signal);
  const seen: string[] = [];
  for (const name of ['tap', 'doubletap', 'hold', 'click', 'contextmenu'] as const) {
    panel.addEventListener(name, () => seen.push(name));
  }
  return { panel, overlay, seen, signal: leaving.signal };
}

test.each([
  { by: 'mouse', tapThrice: (element: Element) => userEvent.tripleClick(element) },
  // Sent together, since a busy machine could let too much time pass between them.
  { by: 'finger', tapThrice: (element: Element) => Promise.all([1, 2, 3].map(() => finger.tap(element))) },
])('three quick taps with the $by are a double tap and a single one', async ({ tapThrice }) => {
  const { panel, overlay, seen } = showPanel();
  const places: number[][] = [];
  panel.addEventListener('doubletap', ({ clientX, clientY }) =>
    places.push([Math.round(clientX), Math.round(clientY)]),
  );

  await tapThrice(overlay);

  const gestures = () => seen.filter((name) => name !== 'click');
  // The second tap uses up the first, so the third has none to pair with and is single again.
  // Clicks come in between and are left out.
  await expect.poll(gestures).toEqual(['tap', 'doubletap', 'tap']);
  const { x, y } = middleOf(overlay);
  expect(places).toEqual([[Math.round(x), Math.round(y)]]);
});

test.each([
  { by: 'finger', hand: finger },
  { by: 'mouse', hand: mouse },
])('a hold with the $by that is answered is all of its press', async ({ hand }) => {
  const { panel, overlay, seen, signal } = showPanel();
  const ends: boolean[] = [];
  onPress(panel, () => ({ onStep: () => undefined, onEnd: (isDone) => ends.push(isDone) }), { signal });
  panel.addEventListener('hold', (event) => event.preventDefault());
  const { x, y } = middleOf(overlay);

  await hand.down({ x, y });
  // Comes after the press has rested for 500 milliseconds. Answering it ends the press: the 50
  // pixels and the release that follow give neither a tap nor a click.
  await expect.poll(() => seen).toEqual(['hold']);
  await hand.move({ x: x + 50, y });
  await hand.up({ x: x + 50, y });

  // A press that somebody else makes use of is none either.
  await finger.drag(overlay, { x: 60, y: 0 });
  await userEvent.click(overlay);
  await expect.poll(() => seen).toEqual(['hold', 'tap', 'click']);
  // The held press, the drag and the click together give a single end.
  expect(ends).toEqual([true]);
});
