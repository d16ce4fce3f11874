/*
 * Checks how panels of the live view become the selection of one search: what fits, what is ticked
 * at first, and what taps on panels or sound change. Panels are written as strings of letters,
 * whose positions are the slots that a selection holds. Slots can outlive what they showed, so
 * several cases pair a selection with panels that have changed since.
 */
import { expect, test } from 'vitest';
import * as KZWEB2 from '../../../api-v2';
import { Camera } from '../../types/Camera';
import type { LiveCamera } from '../../types/LiveCamera';
import {
  decidePanelTap,
  fitsOneSearch,
  type LiveSelection,
  readSelection,
  suggestSelection,
  toggleAudio,
} from './liveSelection';

const service = new KZWEB2.Service('https://gate.example');
const recorders = { A: new KZWEB2.Server(service, 'A', '1'), B: new KZWEB2.Server(service, 'B', '2') };
type Name = keyof typeof recorders;

/**
 * Both have the id 1, so the id alone can't tell them apart.
 */
const microphones = {
  A: new KZWEB2.AudioDevice(recorders.A, '1', 'Gate'),
  B: new KZWEB2.AudioDevice(recorders.B, '1', 'Yard'),
};

/** One letter for each panel: its recorder, as a small letter where the camera is switched off, or "-" for an empty one. */
const show = (letters: string): LiveCamera[] =>
  [...letters].flatMap((letter, slot) => {
    // An empty panel yields no camera but still uses up its position: in "A-A" the cameras have
    // slots 0 and 2.
    if (letter === '-') return [];
    const source = new KZWEB2.Camera(recorders[letter.toUpperCase() as Name], slot);
    source.disabled = letter !== letter.toUpperCase();
    return { slot, camera: new Camera(source) };
  });

const select = (slots: readonly number[], sound?: Name): LiveSelection => ({
  slots,
  audio: sound ? [microphones[sound]] : [],
});

type Shown = { panels: string; sound?: Name };

// A search fails to fit by a fifth camera, by cameras of two recorders, or by sound from a
// recorder other than that of the cameras.
test.each<Shown & { fits: boolean }>([
  { panels: 'AAAA', fits: true },
  { panels: 'A-Aa', sound: 'A', fits: true },
  { panels: '----', sound: 'A', fits: true },
  { panels: 'AAAAA', fits: false },
  { panels: 'AB', fits: false },
  { panels: 'AA', sound: 'B', fits: false },
])(
  'one search for up to 4 cameras can hold $panels with sound of $sound: $fits',
  ({ panels, sound, fits }) => {
    expect(fitsOneSearch({ panels: show(panels), audio: sound && microphones[sound] }, 4)).toBe(fits);
  },
);

// The recorder with more cameras switched on wins, and sound decides a tie: in AABB, sound of B
// ticks 2 and 3, no sound ticks 0 and 1. With a first panel given, what lies before it is neither
// weighed nor ticked, yet still counts towards the limit: of six cameras of A from panel 5, one is
// ticked and the limit is exceeded.
test.each<Shown & { from?: number; ticked: LiveSelection; isOverLimit?: boolean }>([
  { panels: 'AAABB', sound: 'B', ticked: select([0, 1, 2]) },
  { panels: 'AABB', sound: 'B', ticked: select([2, 3], 'B') },
  { panels: 'AABB', ticked: select([0, 1]) },
  { panels: 'AA', sound: 'B', ticked: select([0, 1]) },
  { panels: 'aaABB', ticked: select([3, 4]) },
  { panels: 'ab', sound: 'B', ticked: select([], 'B') },
  { panels: 'AA-AAA', ticked: select([0, 1, 3, 4]), isOverLimit: true },
  { panels: 'AAAABBABBBB', from: 4, ticked: select([4, 5, 7, 8]), isOverLimit: true },
  { panels: 'AAAAaBA', from: 4, ticked: select([5]) },
  { panels: 'AAAAAA', from: 5, sound: 'A', ticked: select([5], 'A'), isOverLimit: true },
])(
  'of $panels with sound of $sound, on the screen from panel $from, $ticked.slots are ticked',
  ({ panels, sound, from, ticked, isOverLimit = false }) => {
    const content = { panels: show(panels), audio: sound && microphones[sound] };
    expect(suggestSelection(content, 4, from)).toEqual({ selection: ticked, isOverLimit });
  },
);

// Another recorder starts anew even when the selection is full, while a further camera of the same
// one is refused. In ABA with 0 and 1 ticked, the first ticked panel makes it a selection of A, so
// B in panel 1 takes up no room and panel 2 can still be ticked.
test.each<{ panels: string; selected: LiveSelection; tapped: number; outcome: string }>([
  { panels: 'AAA', selected: select([]), tapped: 1, outcome: 'tick' },
  { panels: 'AAA', selected: select([2]), tapped: 1, outcome: 'tick' },
  { panels: 'AAA', selected: select([0, 1]), tapped: 1, outcome: 'untick' },
  { panels: 'AAA', selected: select([0, 1]), tapped: 2, outcome: 'refuse' },
  { panels: 'AAB', selected: select([0, 1]), tapped: 2, outcome: 'startAnew' },
  { panels: 'AAB', selected: select([], 'A'), tapped: 2, outcome: 'startAnew' },
  // Panel 0 has been emptied since, and panel 1 has got a camera of another recorder.
  { panels: '-AB', selected: select([0, 2]), tapped: 1, outcome: 'startAnew' },
  { panels: 'ABA', selected: select([0, 1]), tapped: 2, outcome: 'tick' },
])(
  'of $panels, with $selected.slots of at most 2 ticked, a tap on panel $tapped: $outcome',
  ({ panels, selected, tapped, outcome }) => {
    const shown = show(panels);
    // Each row taps a panel that shows a camera, so one is found.
    const panel = shown.find(({ slot }) => slot === tapped) as LiveCamera;
    expect(decidePanelTap(selected, shown, panel, 2)).toBe(outcome);
  },
);

// Sound of A clears ticked panels of B, but keeps those of A in their order, and also a slot that
// has become empty.
test.each<{ panels: string; selected: LiveSelection; left: LiveSelection }>([
  { panels: 'AB', selected: select([]), left: select([], 'A') },
  { panels: 'AA', selected: select([1, 0]), left: select([1, 0], 'A') },
  { panels: 'AA', selected: select([1, 0], 'A'), left: select([1, 0]) },
  { panels: 'AB', selected: select([1]), left: select([], 'A') },
  { panels: '-A', selected: select([0, 1]), left: select([0, 1], 'A') },
])('of $panels, with $selected.slots ticked, a tap on the sound leaves $left.slots', (given) => {
  expect(toggleAudio(given.selected, show(given.panels), microphones.A)).toEqual(given.left);
});

test('a selection stands for what its panels show now, as far as that is of one recorder', () => {
  const { panels, audio } = readSelection(select([4, 3, 1, 0], 'A'), show('ABA-A'));
  // Panel 4 comes first and makes it a selection of A. Panel 3 is empty and panel 1 shows B, so
  // both drop out, and the order of ticking stays: 4, then 0.
  expect(panels.map(({ slot }) => slot)).toEqual([4, 0]);
  expect(audio).toBe(microphones.A);
});
