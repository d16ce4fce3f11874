import { uniqBy } from 'es-toolkit';
import type * as KZWEB2 from '../../../api-v2';
import type { PanelRoi } from '../../actions/PanelActions';
import { isScrollViewName } from '../../libs/video/PanelGroupUtils';
import { type Camera, getListedKey } from '../../types/Camera';
import type { LiveCamera } from '../../types/LiveCamera';
import { getAudioDeviceKey, isOwnedBy } from '../../types/StoreUtils';
import type { PanelGroup } from './PanelGroup';

/** Whether a layout has a panel with this number. The scroll view has as many as it needs. */
const hasSlot = ({ name, length }: KZWEB2.Layout, slot: number) => slot < length || isScrollViewName(name);

/**
 * The group with other cameras; the first one for a panel has it. What is known of a panel goes with its camera. The focus
 * and what is selected stay with their panels, but in the scroll view, where nobody has given a camera its number, they go
 * with it, too.
 */
export function withCameras(group: PanelGroup, shown: readonly LiveCamera[]): PanelGroup {
  const cameras = uniqBy(shown, ({ slot }) => slot)
    .filter(({ slot }) => hasSlot(group.layout, slot))
    .toSorted((one, other) => one.slot - other.slot);
  const moves = findMoves(group.cameras, cameras);
  const playbackStates = Object.fromEntries(
    Object.entries(group.playbackStates).flatMap(([slot, state]) => {
      const place = moves.get(Number(slot));
      return place === undefined ? [] : [[place, state]];
    }),
  );
  const isScrollView = isScrollViewName(group.layout.name);
  const follow = (slot: number) => {
    const [before, now] = [group.cameras, cameras].map((panels) =>
      panels.find((panel) => panel.slot === slot),
    );
    // A digital-PTZ view takes the panel of its camera, and gives it back.
    const isSame = before && now && getListedKey(before.camera) === getListedKey(now.camera);
    return isSame ? slot : moves.get(slot);
  };
  const focusSlot = isScrollView && group.focus ? follow(group.focus.slot) : group.focus?.slot;
  const inFocus = cameras.find(({ slot }) => slot === focusSlot);
  const focus = group.focus && inFocus && { camera: inFocus.camera, slot: inFocus.slot };
  const selections = isScrollView
    ? group.selections.map((selection) => ({
        ...selection,
        slots: selection.slots.flatMap((slot) => follow(slot) ?? []),
      }))
    : group.selections;
  return { ...group, cameras, playbackStates, focus, selections };
}

/** The group with something else in one panel, or nothing. */
export const withSlot = (group: PanelGroup, slot: number, shown?: LiveCamera): PanelGroup =>
  withCameras(group, [...group.cameras.filter((other) => other.slot !== slot), ...(shown ? [shown] : [])]);

/**
 * The group with another part of a picture enlarged. A pinch gets here at every step: in the scroll view, `withCameras`
 * would sort thousands of cameras each time.
 */
export const withRoi = (group: PanelGroup, { slot, roi, chosenRoi }: PanelRoi): PanelGroup => ({
  ...group,
  cameras: group.cameras.map((shown) => (shown.slot === slot ? { ...shown, roi, chosenRoi } : shown)),
});

/** The group in which the user has chosen the camera of one more panel. */
export const withPick = (group: PanelGroup, slot: number): PanelGroup => ({
  ...group,
  picked: [...(group.picked ?? []).filter((other) => other !== slot), slot],
});

/** The group after the user has moved one panel to another's place, which takes its own. What only waits in a panel moves, too. */
export function withSwappedPanels(group: PanelGroup, one: number, other: number): PanelGroup {
  const move = (slot: number) => (slot === one ? other : slot === other ? one : slot);
  const { waiting, picked } = group;
  const cameras = group.cameras.map((shown) => ({ ...shown, slot: move(shown.slot) }));
  const items = waiting?.items.map((item) => ({ ...item, index: move(item.index) })) ?? [];
  const moved = { ...withCameras(group, cameras), waiting: waiting && { ...waiting, items } };
  return withPick({ ...moved, picked: picked?.map(move) }, other);
}

/** The group with cameras that it had before: in their slots, or at the end of the scroll view, which sorts them. */
export function withReturning(group: PanelGroup, returning: readonly LiveCamera[]): PanelGroup {
  const next = (group.cameras.at(-1)?.slot ?? -1) + 1;
  const placed = isScrollViewName(group.layout.name)
    ? returning.map((shown, index) => ({ ...shown, slot: next + index }))
    : returning;
  return withCameras(group, [...group.cameras, ...placed]);
}

type Place = Pick<LiveCamera, 'slot'> & { camera: Pick<Camera, 'key'> };

/**
 * Where the cameras of some panels are now: the new slot by the old one, without those that have gone. One that is
 * shown twice stays where it was, if it can.
 */
export function findMoves(before: readonly Place[], now: readonly Place[]): ReadonlyMap<number, number> {
  const free = new Map<string, Set<number>>();
  for (const { slot, camera } of now) free.set(camera.key, (free.get(camera.key) ?? new Set()).add(slot));
  const moves = new Map<number, number>();
  const take = ({ slot, camera }: Place, place: number | undefined) => {
    if (place === undefined || moves.has(slot) || !free.get(camera.key)?.delete(place)) return;
    moves.set(slot, place);
  };
  for (const place of before) take(place, place.slot);
  for (const place of before) take(place, free.get(place.camera.key)?.values().next().value);
  return moves;
}

/** Cameras for which the layout has no panel go. */
export const withLayout = (
  group: PanelGroup,
  layout: KZWEB2.Layout,
  cameras: readonly LiveCamera[] = group.cameras,
): PanelGroup => withCameras(withLayoutAlone(group, layout), cameras);

/** Another layout with other cameras. The focus stays only on its camera. */
export function withView(
  group: PanelGroup,
  layout: KZWEB2.Layout,
  cameras: readonly LiveCamera[],
): PanelGroup {
  const shown = withLayout(group, layout, cameras);
  const [before, now] = [group.focus, shown.focus];
  const isSame = before && now && getListedKey(before.camera) === getListedKey(now.camera);
  const focus = isSame ? now : undefined;
  return { ...shown, focus, hidden: undefined, picked: undefined, passing: undefined };
}

function withLayoutAlone(group: PanelGroup, layout: KZWEB2.Layout): PanelGroup {
  const { selectedSlot } = group;
  const isSlotGone = selectedSlot !== undefined && !hasSlot(layout, selectedSlot);
  return { ...group, layout, selectedSlot: isSlotGone ? layout.length - 1 : selectedSlot };
}

/** The group without the cameras and audio devices of some recorders and web services. */
export function withoutItemsOf(group: PanelGroup, ownerKeys: readonly string[]): PanelGroup {
  const keep = (device?: KZWEB2.AudioDevice) =>
    device && isOwnedBy(getAudioDeviceKey(device), ownerKeys) ? undefined : device;
  const cameras = group.cameras.filter(({ camera }) => !isOwnedBy(camera.key, ownerKeys));
  const audio = {
    audioInput: keep(group.audioInput),
    eventInput: keep(group.eventInput),
    audioOutput: keep(group.audioOutput),
  };
  const isAllKept =
    cameras.length === group.cameras.length &&
    audio.audioInput === group.audioInput &&
    audio.eventInput === group.eventInput &&
    audio.audioOutput === group.audioOutput;
  return isAllKept ? group : withCameras({ ...group, ...audio }, cameras);
}
