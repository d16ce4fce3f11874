/*
 * Runs chooseInputs through a table of presses, each with the selection before it and the one
 * expected after it. A row without chosen expects undefined, the answer where a press would change
 * nothing or leave no input selected.
 */
import { expect, test } from 'vitest';
import { chooseInputs, type Pressed } from './chooseInputs';

const [on, off] = [true, false];
const both = { cameras: [on, on], audio: [on, off] };
const camera = (place: number): Pressed => ({ kind: 'cameras', place });
const microphone = (place: number): Pressed => ({ kind: 'audio', place });

// Taking away the last input leaves [off, off] and [off], without any true, so the result is
// undefined. Place -1 matches no index, so every camera keeps its value and the unchanged
// selection gives undefined too.
test.each([
  {
    press: 'a camera',
    selected: both,
    pressed: camera(1),
    chosen: { cameras: [off, on], audio: [on, off] },
  },
  {
    press: 'a microphone',
    selected: both,
    pressed: microphone(1),
    chosen: { cameras: [on, on], audio: [off, on] },
  },
  {
    press: 'the microphone that is heard',
    selected: both,
    pressed: microphone(0),
    chosen: { cameras: [on, on], audio: [off, off] },
  },
  {
    press: 'the only camera that is shown',
    selected: { cameras: [on, off, off], audio: [on] },
    pressed: camera(0),
    chosen: { cameras: [on, on, on], audio: [on] },
  },
  { press: 'the only camera that there is', selected: { cameras: [on], audio: [on] }, pressed: camera(0) },
  {
    press: 'another camera, to add it',
    selected: { cameras: [on, off], audio: [on, off] },
    pressed: camera(1),
    isAdded: true,
    chosen: { cameras: [on, on], audio: [on, off] },
  },
  {
    press: 'the last one, to take it away',
    selected: { cameras: [on, off], audio: [off] },
    pressed: camera(0),
    isAdded: true,
  },
  { press: 'one that is not searched any more', selected: both, pressed: camera(-1), isAdded: true },
])('a press on $press', ({ selected, pressed, isAdded = false, chosen }) => {
  // An absent isAdded counts as false, the plain press.
  expect(chooseInputs(selected, pressed, isAdded)).toEqual(chosen);
});
