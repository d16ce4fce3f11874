/*
 * Checks the rules by which a search gets its inputs: which may be searched together, which of
 * them the user sees and hears at first, and which cameras go along to the other kind of search.
 * The inputs are built anew for each side of a comparison, so they have to be matched by what they
 * are and not as objects. Expected results are given as plain ids.
 */
import { range } from 'es-toolkit';
import { expect, test } from 'vitest';
import * as KZWEB2 from '../../../api-v2';
import { searchMode } from '../../core/types';
import { filterInvalidInputs, selectInputs, takeAlong } from './inputs';

const service = new KZWEB2.Service('https://recorder.test/');
const [server, other] = ['1', '2'].map((id) => new KZWEB2.Server(service, '', id)) as [
  KZWEB2.Server,
  KZWEB2.Server,
];
const camera = (id: number, of = server) => new KZWEB2.Camera(of, id);
const microphone = (id: number) => new KZWEB2.AudioDevice(server, id, '', true);

test('a search has inputs of one system, each once, and sixteen at most', () => {
  const [first, second, off] = [camera(1), camera(2), camera(3)];
  off.disabled = true;
  // A view with an id of its own that leads back to the first camera, so the two count as one
  // input.
  const view = Object.assign(first.cloneCamera(), { id: 70, sourceCamera: first });
  const heard = Array.from({ length: 20 }, (_, id) => microphone(id));
  const muted = new KZWEB2.AudioDevice(server, 50);
  const kept = filterInvalidInputs([view, first, off, camera(1, other), second], [muted, ...heard]);
  expect(kept.cameras).toEqual([first, second]);
  // Two cameras leave 14 of the 16 places for sound. The muted device at the head of the list
  // takes none of them.
  expect(kept.audioInputs).toEqual(heard.slice(0, 14));
});

/** The numbers of cameras and microphones. */
const inputsOf = (cameras: readonly number[], audio: readonly number[]) => ({
  cameras: cameras.map((id) => camera(id)),
  audioInputs: audio.map(microphone),
});

// An input that the search before didn't have is shown if it is a camera, and heard only if it is
// the first one and there was no sound before. Where this leaves nothing, as in the fourth row,
// all cameras and the first microphone are chosen.
test.each([
  { what: 'of a first search', selected: { cameras: [1, 2], audio: [1] } },
  { what: 'after one without sound', before: [[1], []], was: [], selected: { cameras: [2], audio: [1] } },
  { what: 'that were there', before: [[1, 2], [1]], was: [2], selected: { cameras: [2], audio: [] } },
  {
    what: 'that nobody has selected',
    before: [[1, 2], [1]],
    was: [],
    selected: { cameras: [1, 2], audio: [1] },
  },
  { what: 'beside the only one', only: 2, selected: { cameras: [2], audio: [1] } },
])(
  'of the inputs $what, the user sees and hears $selected',
  ({ before = [[], []], was = [], only, selected }) => {
    const earlier = inputsOf(before[0] ?? [], before[1] ?? []);
    // The set has to hold the very objects of the earlier search, because selectInputs finds the
    // earlier input first and then looks that object up.
    const shown = new Set(earlier.cameras.filter(({ id }) => was.some((one) => one === id)));
    const searched = inputsOf([1, 2], [1, 2]);
    const chosen = selectInputs(searched, earlier, shown, only === undefined ? undefined : camera(only));
    const numbersOf = (inputs: readonly KZWEB2.Camera[] | readonly KZWEB2.AudioDevice[]) =>
      inputs.filter((input) => chosen.has(input)).map(({ id }) => id);
    expect({ cameras: numbersOf(searched.cameras), audio: numbersOf(searched.audioInputs) }).toEqual(
      selected,
    );
  },
);

const { timeline, thumbnail } = searchMode;

// Only a search of a single camera hands something on. In the last row sixteen cameras are there
// already, so 17 takes the place of 16.
test.each([
  { from: [1], kind: thumbnail, own: [3], taken: [1] },
  { from: [1, 2], kind: thumbnail, own: [3], taken: [3] },
  { from: [3], kind: timeline, own: [1, 2], taken: [1, 2, 3] },
  { from: [2], kind: timeline, own: [1, 2], taken: [1, 2] },
  { from: [17], kind: timeline, own: range(1, 17), taken: [...range(1, 16), 17] },
])(
  'whoever leaves a search of $from for the $kind, which has had $own, finds $taken',
  ({ from, kind, own, taken }) => {
    const [cameras, others] = [from, own].map((ids) => ids.map((id) => camera(id)));
    expect(takeAlong(cameras ?? [], kind, others ?? []).map(({ id }) => id)).toEqual(taken);
  },
);
