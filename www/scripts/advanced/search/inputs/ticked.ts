import type { Server } from '../../../api-v2/Server';
import type { AudioDevice } from '../../../api-v2/video/AudioDevice';
import { Camera } from '../../../api-v2/video/Camera';
import { maximumInputsAllowed } from '../../core/limits';
import { type SearchMode, searchMode } from '../../core/types';
import type { Inputs } from '../run/inputs';
import { type Input, isSame } from '../sourceOf';

/**
 * Cameras for each kind of search, and microphones for both. A search is of one system: while the two kinds have different ones,
 * each has the microphones of its own.
 */
export type Ticked = Readonly<Record<SearchMode, readonly Camera[]>> & {
  readonly audioInputs: readonly AudioDevice[];
};

export const nothingTicked: Ticked = { timeline: [], thumbnail: [], audioInputs: [] };

/** What a search of this kind has: the microphones that lie on other systems belong to the other kind. */
export function choiceFor(ticked: Ticked, kind: SearchMode): Inputs {
  const cameras = ticked[kind];
  const system = (cameras[0] ?? ticked.audioInputs.at(-1))?.server;
  return { cameras, audioInputs: ticked.audioInputs.filter(({ server }) => server.id === system?.id) };
}

function inputsOf(ticked: Ticked, kind: SearchMode): readonly Input[] {
  const { cameras, audioInputs } = choiceFor(ticked, kind);
  return [...cameras, ...audioInputs];
}

export const has = (ticked: Ticked, kind: SearchMode, input: Input): boolean =>
  inputsOf(ticked, kind).some((other) => isSame(other, input));

export const filter = (ticked: Ticked, isKept: (input: Input) => boolean): Ticked => ({
  timeline: ticked.timeline.filter(isKept),
  thumbnail: ticked.thumbnail.filter(isKept),
  audioInputs: ticked.audioInputs.filter(isKept),
});

export const without = (ticked: Ticked, { id }: Server): Ticked =>
  filter(ticked, ({ server }) => server.id !== id);

/** Takes from one kind of search what lies on other systems. The other kind keeps its cameras, and the microphones beside them. */
function onlyOf(ticked: Ticked, kind: SearchMode, { id }: Server): Ticked {
  const [other] = ticked[kind === searchMode.timeline ? searchMode.thumbnail : searchMode.timeline];
  return {
    ...ticked,
    [kind]: ticked[kind].filter(({ server }) => server.id === id),
    audioInputs: ticked.audioInputs.filter(({ server }) => [id, other?.server.id].includes(server.id)),
  };
}

/** Ticks the inputs of a search, and for its kind no others. Several cameras are meant for the timeline. */
export function adopt(
  ticked: Ticked,
  kind: SearchMode,
  cameras: readonly Camera[],
  audioInputs: readonly AudioDevice[],
): Ticked {
  const [first] = [...cameras, ...audioInputs];
  const meant = cameras.length > 1 ? searchMode.timeline : kind;
  const kept = first ? without(onlyOf(ticked, meant, first.server), first.server).audioInputs : [];
  return { ...ticked, [meant]: cameras, audioInputs: [...kept, ...audioInputs] };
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
    changed = onlyOf(changed, kind, input.server);
    if (kind === searchMode.thumbnail) changed = { ...changed, thumbnail: [] };
    if (has(changed, kind, input)) continue;
    if (inputsOf(changed, kind).length >= maximumInputsAllowed) isFull = true;
    else if (input instanceof Camera) changed = { ...changed, [kind]: [...changed[kind], input] };
    else changed = { ...changed, audioInputs: [...changed.audioInputs, input] };
  }
  return { ticked: changed, isFull };
}
