/*
 * Turns the record of a system into rows for the tree: the system, below it a group of cameras and
 * one of microphones, and below those the inputs. The same Drawing is handed down through all
 * three levels, and a click on a group or an input goes back up through its onPress. Nothing is
 * remembered here, so a changed tick shows only when the rows are drawn anew. isListed applies the
 * same filters as the rows do, so that ticks can be limited to what the user sees.
 */
import type { AudioDevice } from '../../../api-v2/video/AudioDevice';
import { Camera } from '../../../api-v2/video/Camera';
import type { SystemRecord } from '../../core/records';
import { _ } from '../../core/texts';
import type { SearchMode, Sort } from '../../core/types';
import { inOrder } from '../../items/inOrder';
import { keyOf } from '../../items/keyOf';
import type { TreeRow } from '../../kit/tree/TreeRow';
import { hasSupportedCameraFormats } from '../../state/hasSupportedCameraFormats';
import { getSystem } from '../../state/queries';
import { type Input, isSame } from '../sourceOf';
import { has, type Ticked } from './ticked';

/** Also a camera that has no video now may have recordings. */
const isSearchable = ({ disabled }: Camera): boolean => !disabled;
const isAudible = ({ enabled, supportsInput }: AudioDevice): boolean => enabled && supportsInput;

/** Whether an input has a row. */
export function isListed(input: Input): boolean {
  // A system that isn't found has no inputs, so nothing of it counts as listed.
  const { cameras = [], audio = [] } = getSystem(input.server.id) ?? {};
  return [...cameras.filter(isSearchable), ...audio.filter(isAudible)].some((listed) =>
    isSame(listed, input),
  );
}

/**
 * Formats matter for cameras alone; a microphone can always be pressed.
 */
const isPlayable = (input: Input): boolean => !(input instanceof Camera) || hasSupportedCameraFormats(input);

/** The microphone that is listened to, as long as its sound isn't there, and why it isn't. */
export type Interrupted = { readonly input: AudioDevice; readonly reason: string };

/**
 * The ticks of one kind of search are drawn, for the next search, while searched holds the inputs
 * of the present one. The two may differ.
 */
type Drawing = {
  readonly order: Sort;
  readonly kind: SearchMode;
  readonly ticked: Ticked;
  readonly searched: readonly Input[];
  readonly interrupted: Interrupted | undefined;
  readonly isLocked: boolean;
  readonly onPress: (inputs: readonly Input[]) => void;
};

/** A system as a row of the tree, with its cameras and its microphones below it. */
export function drawSystem({ server, cameras, audio }: SystemRecord, drawing: Drawing): TreeRow<Input> {
  const { order, isLocked } = drawing;
  const compare = inOrder(order);
  return {
    key: server.id,
    name: server.name,
    id: `search-${server.id}`,
    look: 'selectionList SearchList',
    isDisabled: isLocked,
    isLocked,
    children: [
      ...drawGroup(_('Cameras'), 'searchCamera', cameras.filter(isSearchable).toSorted(compare), drawing),
      ...drawGroup(_('Audio'), 'searchAudio', audio.filter(isAudible).toSorted(compare), drawing),
    ],
  };
}

/** A group without inputs isn't there. */
function drawGroup(name: string, look: string, inputs: readonly Input[], drawing: Drawing): TreeRow<Input>[] {
  const { kind, ticked, onPress } = drawing;
  if (inputs.length === 0) return [];
  // Inputs that can't be shown neither count for the tick nor go along with a press. With 17
  // playable cameras, 16 ticks give mixed and 17 give true.
  const playable = inputs.filter(isPlayable);
  const count = playable.filter((input) => has(ticked, kind, input)).length;
  // Without the first condition, a group with nothing playable would look ticked, as 0 equals 0.
  const isWhole = count > 0 && count === playable.length;
  return [
    {
      key: look,
      name,
      look: `selectionList subList ${look}List`,
      tick: isWhole ? 'true' : count > 0 ? 'mixed' : 'false',
      isDisabled: playable.length === 0,
      onClick: () => onPress(playable),
      children: inputs.map((input) => drawInput(input, look, drawing)),
    },
  ];
}

function drawInput(input: Input, look: string, drawing: Drawing): TreeRow<Input> {
  const { kind, ticked, searched, interrupted, onPress } = drawing;
  const isTicked = has(ticked, kind, input);
  // An input can be ticked and bold at once, or just one of them, such as after the user has
  // unticked it while its search still runs.
  const looks = {
    selected: isTicked,
    'srch-disp': searched.some((other) => isSame(other, input)),
    unsupported: !isPlayable(input),
  };
  return {
    key: keyOf(input),
    name: input.name,
    note: interrupted && isSame(interrupted.input, input) ? `- (${interrupted.reason})` : undefined,
    item: input,
    id: `searchInput-${input.id}`,
    look: [
      'selection searchInput',
      look,
      ...Object.entries(looks).flatMap(([name, isSo]) => (isSo ? name : [])),
    ].join(' '),
    tick: isTicked ? 'true' : 'false',
    isDisabled: looks.unsupported,
    onClick: () => onPress([input]),
  };
}
