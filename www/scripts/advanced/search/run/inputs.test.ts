import { expect, test } from 'vitest';
import * as KZWEB2 from '../../../api-v2';
import { searchMode } from '../../core/types';
import { ChosenInputs } from './ChosenInputs';
import { filterInvalidInputs, replaceInputs } from './inputs';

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
  const view = Object.assign(first.cloneCamera(), { id: 70, sourceCamera: first });
  const heard = Array.from({ length: 20 }, (_, id) => microphone(id));
  const muted = new KZWEB2.AudioDevice(server, 50);
  const kept = filterInvalidInputs([view, first, off, camera(1, other), second], [muted, ...heard]);
  expect(kept.cameras).toEqual([view, second]);
  expect(kept.audioInputs).toEqual(heard.slice(0, 14));
});

const nothing = { items: [], areSelected: [] };

test.each([
  { before: [], areSelected: [], audio: [true, false], cameras: [true, true] },
  { before: [1], areSelected: [false], audio: [true, false], cameras: [false, true] },
  { before: [1, 2], areSelected: [false, false], audio: [true, false], cameras: [false, false] },
])(
  'cameras $before, selected $areSelected, leave $cameras selected',
  ({ before, areSelected, ...selected }) => {
    const earlier = { cameras: { items: before.map((id) => camera(id)), areSelected }, audio: nothing };
    const replaced = replaceInputs(earlier, [camera(1), camera(2)], [microphone(1), microphone(2)]);
    expect(replaced.cameras.areSelected).toEqual(selected.cameras);
    expect(replaced.audio.areSelected).toEqual(selected.audio);
  },
);

test('nobody sees and hears nothing at all', () => {
  const earlier = {
    cameras: { items: [camera(1), camera(2)], areSelected: [false, true] },
    audio: { items: [microphone(1)], areSelected: [false] },
  };
  const replaced = replaceInputs(earlier, [camera(1)], [microphone(1)]);
  expect([replaced.cameras.areSelected, replaced.audio.areSelected]).toEqual([[true], [true]]);
});

test('a search of another system takes the cameras of both kinds of search away', () => {
  const inputs = new ChosenInputs();
  inputs.changeMode(searchMode.thumbnail);
  inputs.replace([camera(1)], []);
  inputs.changeMode(searchMode.timeline);
  inputs.replace([camera(1, other), camera(2, other)], []);
  inputs.changeMode(searchMode.thumbnail);
  expect(inputs.cameras).toEqual([]); // or the other system would be asked for the first one's camera
});
