import type { Server } from '../../../api-v2/Server';
import type { AudioDevice } from '../../../api-v2/video/AudioDevice';
import { Camera } from '../../../api-v2/video/Camera';
import { maximumInputsAllowed } from '../../core/limits';
import { type SearchMode, searchMode } from '../../core/types';
import { isSame } from '../sourceOf';

export type Input = Camera | AudioDevice;

/** Inputs of one system: cameras for each kind of search, and microphones for both. */
export type Choice = Readonly<Record<SearchMode, readonly Camera[]>> & {
  readonly audioInputs: readonly AudioDevice[];
};

export const nothingChosen: Choice = { timeline: [], thumbnail: [], audioInputs: [] };

const inputsOf = (choice: Choice, kind: SearchMode): readonly Input[] => [
  ...choice[kind],
  ...choice.audioInputs,
];

export const has = (choice: Choice, kind: SearchMode, input: Input): boolean =>
  inputsOf(choice, kind).some((other) => isSame(other, input));

const filter = (choice: Choice, isKept: (input: Input) => boolean): Choice => ({
  timeline: choice.timeline.filter(isKept),
  thumbnail: choice.thumbnail.filter(isKept),
  audioInputs: choice.audioInputs.filter(isKept),
});

export const without = (choice: Choice, { id }: Server): Choice =>
  filter(choice, ({ server }) => server.id !== id);

const onlyOf = (choice: Choice, { id }: Server): Choice => filter(choice, ({ server }) => server.id === id);

/** Takes over the inputs of a search. Those of another system go, since one search can't have both. */
export function adopt(
  choice: Choice,
  kind: SearchMode,
  cameras: readonly Camera[],
  audioInputs: readonly AudioDevice[],
): Choice {
  const [first] = [...cameras, ...audioInputs];
  return { ...(first ? onlyOf(choice, first.server) : choice), [kind]: cameras, audioInputs };
}

/** Takes the inputs of a system as it lists them now. Those that have gone there go here too. */
export function renew<Item extends Input>(
  inputs: readonly Item[],
  { id }: Server,
  listed: readonly Item[],
): readonly Item[] {
  return inputs.flatMap((input) => {
    const found = input.server.id === id ? listed.find((other) => isSame(other, input)) : input;
    const isView = input instanceof Camera && input.sourceCamera !== input;
    return found && isView ? input : (found ?? []);
  });
}

/**
 * Ticks inputs of one system, or takes their ticks away. A search of thumbnails has one camera, which gives way to any other
 * input.
 * @returns also whether there was no room for some of them
 */
export function change(
  choice: Choice,
  kind: SearchMode,
  inputs: readonly Input[],
  isTicked: boolean,
): { choice: Choice; isFull: boolean } {
  let isFull = false;
  let changed = choice;
  for (const input of inputs) {
    if (kind === searchMode.thumbnail) changed = { ...changed, thumbnail: [] };
    if (!isTicked) {
      const isOther = (other: Input) => !isSame(other, input);
      changed = {
        ...changed,
        [kind]: changed[kind].filter(isOther),
        audioInputs: changed.audioInputs.filter(isOther),
      };
      continue;
    }
    changed = onlyOf(changed, input.server);
    if (has(changed, kind, input)) continue;
    if (inputsOf(changed, kind).length >= maximumInputsAllowed) isFull = true;
    else if (input instanceof Camera) changed = { ...changed, [kind]: [...changed[kind], input] };
    else changed = { ...changed, audioInputs: [...changed.audioInputs, input] };
  }
  return { choice: changed, isFull };
}
