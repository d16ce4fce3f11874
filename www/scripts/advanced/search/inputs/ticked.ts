import type { Server } from '../../../api-v2/Server';
import type { AudioDevice } from '../../../api-v2/video/AudioDevice';
import { Camera } from '../../../api-v2/video/Camera';
import { maximumInputsAllowed } from '../../core/limits';
import { type SearchMode, searchMode } from '../../core/types';
import { type Input, isSame } from '../sourceOf';

/** Inputs of one system: cameras for each kind of search, and microphones for both. */
export type Ticked = Readonly<Record<SearchMode, readonly Camera[]>> & {
  readonly audioInputs: readonly AudioDevice[];
};

export const nothingTicked: Ticked = { timeline: [], thumbnail: [], audioInputs: [] };

const inputsOf = (ticked: Ticked, kind: SearchMode): readonly Input[] => [
  ...ticked[kind],
  ...ticked.audioInputs,
];

export const has = (ticked: Ticked, kind: SearchMode, input: Input): boolean =>
  inputsOf(ticked, kind).some((other) => isSame(other, input));

export const filter = (ticked: Ticked, isKept: (input: Input) => boolean): Ticked => ({
  timeline: ticked.timeline.filter(isKept),
  thumbnail: ticked.thumbnail.filter(isKept),
  audioInputs: ticked.audioInputs.filter(isKept),
});

export const without = (ticked: Ticked, { id }: Server): Ticked =>
  filter(ticked, ({ server }) => server.id !== id);

const onlyOf = (ticked: Ticked, { id }: Server): Ticked => filter(ticked, ({ server }) => server.id === id);

/**
 * Ticks the inputs of a search alone. Those of another system go, since one search can't have both. Several cameras are meant for
 * the timeline.
 */
export function adopt(
  ticked: Ticked,
  kind: SearchMode,
  cameras: readonly Camera[],
  audioInputs: readonly AudioDevice[],
): Ticked {
  const [first] = [...cameras, ...audioInputs];
  const meant = cameras.length > 1 ? searchMode.timeline : kind;
  return { ...(first ? onlyOf(ticked, first.server) : ticked), [meant]: cameras, audioInputs };
}

type Pressed = { ticked: Ticked /** Whether there was no room for some of them. */; isFull: boolean };

/**
 * Ticks inputs of one system. Where that can add nothing more, it takes their ticks away. A search of thumbnails has one camera,
 * which gives way to whatever is pressed.
 */
export function press(ticked: Ticked, kind: SearchMode, inputs: readonly Input[]): Pressed {
  const pressed = tick(ticked, kind, inputs);
  const hasMore = inputsOf(pressed.ticked, kind).some((input) => !has(ticked, kind, input));
  if (hasMore || !inputs.some((input) => has(ticked, kind, input))) return pressed;
  const isOther = (other: Input) => !inputs.some((input) => isSame(input, other));
  const cameras = kind === searchMode.thumbnail ? [] : ticked[kind].filter(isOther);
  const audioInputs = ticked.audioInputs.filter(isOther);
  return { ticked: { ...ticked, [kind]: cameras, audioInputs }, isFull: false };
}

function tick(ticked: Ticked, kind: SearchMode, inputs: readonly Input[]): Pressed {
  let isFull = false;
  let changed = ticked;
  for (const input of inputs) {
    changed = onlyOf(changed, input.server);
    if (kind === searchMode.thumbnail) changed = { ...changed, thumbnail: [] };
    if (has(changed, kind, input)) continue;
    if (inputsOf(changed, kind).length >= maximumInputsAllowed) isFull = true;
    else if (input instanceof Camera) changed = { ...changed, [kind]: [...changed[kind], input] };
    else changed = { ...changed, audioInputs: [...changed.audioInputs, input] };
  }
  return { ticked: changed, isFull };
}
