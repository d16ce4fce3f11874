import type { AudioDevice } from '../../../api-v2/video/AudioDevice';
import type { Camera } from '../../../api-v2/video/Camera';
import { maximumInputsAllowed } from '../../core/limits';
import type { Searched } from '../../core/records';
import { type SearchMode, searchMode } from '../../core/types';
import { type Input, isSame } from '../sourceOf';

export type Inputs = Pick<Searched, 'cameras' | 'audioInputs'>;

/** Leaves out what can't be searched together: one search is of one system, and of so many inputs at most. */
export function filterInvalidInputs(views: readonly Camera[], audioInputs: readonly AudioDevice[]): Inputs {
  const cameras = views.map(({ sourceCamera }) => sourceCamera);
  const systemId = (cameras[0] ?? audioInputs[0])?.server.id;
  const valid = <Kind extends Input>(inputs: readonly Kind[], isEnabled: (input: Kind) => boolean): Kind[] =>
    inputs.filter(
      (input, index) =>
        input.server.id === systemId &&
        isEnabled(input) &&
        inputs.findIndex((other) => isSame(other, input)) === index,
    );
  const shown = valid(cameras, ({ disabled }) => !disabled).slice(0, maximumInputsAllowed);
  const heard = valid(audioInputs, ({ enabled }) => enabled);
  return { cameras: shown, audioInputs: heard.slice(0, maximumInputsAllowed - shown.length) };
}

export const hasSameInputs = (one: Inputs, other: Inputs): boolean =>
  isSameList(one.cameras, other.cameras) && isSameList(one.audioInputs, other.audioInputs);

const isSameList = (inputs: readonly Input[], others: readonly Input[]): boolean =>
  inputs.length === others.length &&
  inputs.every((input, index) => {
    const other = others[index];
    return other !== undefined && isSame(input, other);
  });

/**
 * The cameras for the other kind of search: what it has had, and the one camera that was searched in this kind. Where no more
 * fit, that one takes the place of the last.
 */
export function takeAlong(
  cameras: readonly Camera[],
  kind: SearchMode,
  own: readonly Camera[],
): readonly Camera[] {
  const [camera] = cameras;
  if (!camera || cameras.length > 1) return own;
  if (kind === searchMode.thumbnail) return [camera];
  if (own.some((other) => isSame(other, camera))) return own;
  return [...own.slice(0, maximumInputsAllowed - 1), camera];
}

/**
 * Chooses what the user sees and hears of a search. Those inputs that the one before has had stay as they were, and nobody sees
 * and hears nothing at all.
 *
 * @param only the one camera that the user wants to see
 */
export function selectInputs(
  { cameras, audioInputs }: Inputs,
  before: Inputs = { cameras: [], audioInputs: [] },
  selected: ReadonlySet<Input> = new Set(),
  only?: Camera,
): ReadonlySet<Input> {
  const isKept = (inputs: readonly Input[], input: Input): boolean | undefined => {
    const known = inputs.find((other) => isSame(other, input));
    return known && selected.has(known);
  };
  const isFirst = (input: Input) => before.audioInputs.length === 0 && input === audioInputs[0];
  const chosen = [
    ...cameras.filter((camera) => (only ? isSame(camera, only) : (isKept(before.cameras, camera) ?? true))),
    ...audioInputs.filter((input) => isKept(before.audioInputs, input) ?? isFirst(input)),
  ];
  return new Set(chosen.length > 0 ? chosen : [...cameras, ...audioInputs.slice(0, 1)]);
}
