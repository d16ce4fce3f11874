import { maxBy } from 'es-toolkit';
import type * as KZWEB2 from '../../../api-v2';
import { groupBy } from '../../../api-v2/util/groupBy';
import { AudioDevice } from '../../types/AudioDevice';
import { type Camera, recorderCameraOf } from '../../types/Camera';
import type { LiveCamera } from '../../types/LiveCamera';
import { getServerKey } from '../../types/StoreUtils';

/*
 * What a search from the live page is made of. All of it belongs to one recorder, since another one means other cameras
 * by the same ids.
 */

export type LiveSelection = {
  /** The panels, in the order in which they were ticked. */
  slots: readonly number[];
  /** At most one. */
  audio: readonly KZWEB2.AudioDevice[];
};

export type SearchContent = { panels: readonly LiveCamera[]; audio?: KZWEB2.AudioDevice };

const ownerOf = (audio: KZWEB2.AudioDevice) => getServerKey(audio.server);

/** The recorder of the first camera, or else that of the sound. */
const getRecorder = ({ panels: [first], audio }: SearchContent): string | undefined =>
  first?.camera.serverKey ?? (audio && ownerOf(audio));

/** What a selection stands for now. Its panels may have got other cameras since, or none. */
export function readSelection(selection: LiveSelection, shown: readonly LiveCamera[]): SearchContent {
  const panels = selection.slots.flatMap((slot) => shown.find((panel) => panel.slot === slot) ?? []);
  const content = { panels, audio: selection.audio[0] };
  return onlyOf(getRecorder(content), content);
}

const onlyOf = (recorderKey: string | undefined, { panels, audio }: SearchContent): SearchContent => ({
  panels: panels.filter(({ camera }) => camera.serverKey === recorderKey),
  audio: audio && ownerOf(audio) === recorderKey ? audio : undefined,
});

export const toSearchItems = ({ panels, audio }: SearchContent): readonly (Camera | AudioDevice)[] => [
  ...panels.map(({ camera }) => camera),
  ...(audio ? [new AudioDevice(audio)] : []),
];

/** Whether one search can hold all that is shown. */
export function fitsOneSearch({ panels, audio }: SearchContent, maxCount: number): boolean {
  const recorders = new Set(panels.map(({ camera }) => camera.serverKey));
  if (audio) recorders.add(ownerOf(audio));
  return recorders.size <= 1 && panels.length <= maxCount;
}

/**
 * What is ticked when the user is asked to choose: all of the recorder with the most items. In the scroll view it is the
 * recorder of the first camera on the screen, and what has been scrolled past is left out.
 */
export function suggestSelection(
  content: SearchContent,
  maxCount: number,
  firstOnScreen?: number,
): { selection: LiveSelection; isOverLimit: boolean } {
  // What has no video now may have had some when it matters.
  const isWanted = ({ slot, camera }: LiveCamera) =>
    !recorderCameraOf(camera)?.disabled && slot >= (firstOnScreen ?? 0);
  const wanted = { ...content, panels: content.panels.filter(isWanted) };
  const recorderKey = firstOnScreen === undefined ? findLargestRecorder(wanted) : getRecorder(wanted);
  const { panels, audio } = onlyOf(recorderKey, wanted);
  return {
    selection: { slots: panels.slice(0, maxCount).map(({ slot }) => slot), audio: audio ? [audio] : [] },
    isOverLimit: onlyOf(recorderKey, content).panels.length > maxCount,
  };
}

/** Of equal ones, it is the first. */
function findLargestRecorder(content: SearchContent): string | undefined {
  const panels = groupBy(content.panels, ({ camera }) => camera.serverKey);
  const getScore = ([key, shown]: [string, readonly LiveCamera[]]) =>
    shown.length + (content.audio && ownerOf(content.audio) === key ? 1 : 0);
  return maxBy([...panels], getScore)?.[0] ?? getRecorder(content);
}

/** What a tap on a panel does to the selection. `startAnew` leaves nothing but this panel. */
export function decidePanelTap(
  selection: LiveSelection,
  shown: readonly LiveCamera[],
  { slot, camera }: LiveCamera,
  maxCount: number,
): 'tick' | 'untick' | 'startAnew' | 'refuse' {
  const content = readSelection(selection, shown);
  if (content.panels.some((panel) => panel.slot === slot)) return 'untick';
  if ((getRecorder(content) ?? camera.serverKey) !== camera.serverKey) return 'startAnew';
  return content.panels.length < maxCount ? 'tick' : 'refuse';
}

/** What a tap on the sound leaves of the selection. */
export function toggleAudio(
  selection: LiveSelection,
  shown: readonly LiveCamera[],
  audio: KZWEB2.AudioDevice,
): LiveSelection {
  const content = readSelection(selection, shown);
  if (content.audio) return { slots: selection.slots, audio: [] };
  const isSameRecorder = (getRecorder(content) ?? ownerOf(audio)) === ownerOf(audio);
  return { slots: isSameRecorder ? selection.slots : [], audio: [audio] };
}
