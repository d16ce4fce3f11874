import { difference, uniqBy } from 'es-toolkit';
import * as KZWEB2 from '../../../api-v2';
import { isSettledList } from '../../actions/listings';
import { applyView } from '../../actions/PanelActions';
import ServerActions from '../../actions/ServerActions';
import { reduceClientViewToMax, reduceViewToMax } from '../../libs/video/LayoutUtils';
import { getClientViewLayout, isScrollViewName } from '../../libs/video/PanelGroupUtils';
import {
  type ClientView,
  type ClientViewItem,
  filterClientView,
  type ItemReference,
} from '../../types/ClientView';
import { getServerKey, isOwnedBy, isServerKeyForService } from '../../types/StoreUtils';
import { findAudioDevice, findCamera, getViewData } from '../aggregators/View';
import CameraStore from '../CameraStore';
import HostDeviceStore from '../HostDeviceStore';
import ServerStore from '../ServerStore';
import ServiceStore from '../ServiceStore';
import ViewStore from '../ViewStore';
import { withLayout, withReturning, withView } from './groupChanges';
import type { PanelGroup } from './PanelGroup';
import { getStoredView } from './storedView';

/*
 * A camera or an audio device that can't be shown yet keeps its place in its group, and stays in what is stored, until it is
 * shown or the user has decided otherwise. At the start the whole live view of the run before is waiting, after a log-out
 * what that recorder has, and of a view or a group that the user opens whatever recorders don't list. No answer ends the
 * waiting, however empty: so a recorder that is out of reach once, or switched off by mistake, loses nothing, and one that
 * answers late disturbs nothing. Only a camera that is gone for certain leaves its place to another one, where nobody has chosen
 * it, or where somebody has exchanged it in the recorders' view.
 *
 * A view that the user changes in the editor begins in the same way. There it goes on even for a web service that is deleted,
 * since what is missing when they save the view is missing for good.
 */

type Test = Parameters<typeof filterClientView>[1];

const without = (isOver: Test) => (view: ClientView) =>
  filterClientView(view, (reference, place) => !isOver(reference, place));

/** The changes of a waiting view. */
export const stopWaiting = {
  forSlots: (slots: readonly number[]) =>
    without((_, place) => typeof place === 'number' && slots.includes(place)),

  /** For panels that a group no longer has. Those of the scroll view had other numbers, and may be taken here. */
  forLostSlots: (group: PanelGroup) =>
    without((_, place) => typeof place === 'number' && !hasFreeSlot(group, place)),

  forAudio: (direction: 'input' | 'output') => without((_, place) => place === direction),

  forOwners: (ownerKeys: readonly string[]) => without(({ serverKey }) => isOwnedBy(serverKey, ownerKeys)),

  forSwitchedOff: without(({ serverKey }) => ServerStore.isSwitchedOff(serverKey)),

  /** For cameras that there aren't any more. */
  forGone: without((reference, place) => typeof place === 'number' && isGone(reference)),
};

/** Whether a recorder has told for long enough that it has other cameras, but not this one. */
function isGone({ serverKey, item }: ItemReference): boolean {
  const server = ServerStore.getServerByKey(serverKey);
  return (
    server !== undefined &&
    isSettledList(server, ServerActions.fetchCameras) &&
    CameraStore.getSourceCameras(server).length > 0 && // or it is logged out
    !CameraStore.getSourceCameraById(server, item)
  );
}

/** Whether a panel keeps its place for a camera that there isn't any more. */
export const isAnyGone = ({ waiting }: PanelGroup): boolean =>
  waiting?.items.some((item) => isGone(item)) === true;

/** The group, of whose waiting view only a part waits from now on. */
export const withWaiting = (group: PanelGroup, change: (view: ClientView) => ClientView): PanelGroup =>
  group.waiting ? { ...group, waiting: change(group.waiting) } : group;

const hasFreeSlot = ({ layout, cameras }: PanelGroup, slot: number) =>
  slot < layout.length && cameras.every((shown) => shown.slot !== slot);

/** What a panel keeps its place for, if its recorder hasn't listed that yet. */
export const findAwaited = ({ waiting }: PanelGroup, slot: number): ClientViewItem | undefined =>
  waiting?.items.find(({ index }) => index === slot);

/** Whether a panel has a camera, or keeps its place for one. */
export const isSlotTaken = (group: PanelGroup, slot: number): boolean =>
  group.cameras.some((shown) => shown.slot === slot) || findAwaited(group, slot) !== undefined;

/**
 * The group, which shows a view of this device already, with a place for whatever its recorders don't list. No view brings a
 * speaker.
 */
export function withLateItems(group: PanelGroup, view: ClientView): PanelGroup {
  const { waiting = view, larger } = withWaitingView(group, view, getClientViewLayout(view));
  return { ...withPlaces(group, waiting.items, waiting.audio?.input), larger };
}

/**
 * The group, which shows a view of the recorders, with what they have listed of it by now, and a place for the rest. Of one
 * that several have, each lists its own part.
 */
export function withLateView(group: PanelGroup): PanelGroup {
  if (!group.view || isScrollViewName(group.layout.name)) return group;
  const { whole } = group.view;
  const view = findLatestView(group.view);
  const { cameras } = applyView({ ...getViewData('', view), layout: whole });
  const late = cameras.filter(({ camera, slot }) => {
    const awaited = findAwaited(group, slot);
    if (!awaited || isGone(awaited)) return hasFreeSlot(group, slot); // somebody may have exchanged it there
    // Another recorder may have a view of this name, and what the user has steered or enlarged comes back as they left it.
    return findCamera(awaited)?.camera.key === camera.key && !isPlaced(awaited);
  });
  const { items } = reduceViewToMax(whole, view, []).view;
  return withPlaces(late.length > 0 ? withReturning(group, late) : group, items.flatMap(toPlace));
}

/** Whether it is known which part of its camera a panel has shown. A dewarped view has the size of the whole one in any case. */
const isPlaced = ({ digitalPtz: { type, width, preset } = { type: '' } }: ClientViewItem) =>
  preset !== undefined || (width !== undefined && type !== KZWEB2.digitalPtzTypes.dewarp);

/** A view that others have sent is on no recorder. */
export const findLatestView = ({
  view,
  historyName = '',
  ownerKeys,
}: NonNullable<PanelGroup['view']>): KZWEB2.View => ViewStore.getTree().find(historyName, ownerKeys) ?? view;

const toPlace = ({ type, id, serverInstance, slotIndex, digitalPtzType }: KZWEB2.ViewSlotItem) =>
  type === KZWEB2.Camera && serverInstance
    ? {
        index: slotIndex,
        serverKey: getServerKey(serverInstance),
        item: id,
        type: KZWEB2.ViewSlotItemTypes.camera,
        ...(digitalPtzType && { digitalPtz: { type: digitalPtzType } }),
      }
    : [];

/**
 * The group with places for those cameras that it doesn't show, and for a sound that isn't listed. What the user has switched
 * off gets none, but keeps those that it has.
 */
export function withPlaces(
  group: PanelGroup,
  items: readonly ClientViewItem[],
  input?: ItemReference,
): PanelGroup {
  const inUse = items.filter(({ serverKey }) => isStillExpected(serverKey));
  const free = [...(group.waiting?.items ?? []), ...inUse].filter(({ index }) => hasFreeSlot(group, index));
  const isLate = input && isStillExpected(input.serverKey) && !findAudioDevice(input);
  const audio = isLate ? { input } : group.waiting?.audio;
  const waiting = { name: '', size: 0, items: uniqBy(free, ({ index }) => index), ...(audio && { audio }) };
  return { ...group, waiting: free.length > 0 || audio ? waiting : undefined };
}

/** Whether a recorder may still list something: the user has neither switched it off nor deleted it. */
export function isStillExpected(serverKey: string): boolean {
  const server = ServerStore.getServerByKey(serverKey);
  if (server) return ServerStore.isEnabled(server);
  return ServiceStore.getEnabledServices().some((service) => isServerKeyForService(serverKey, service));
}

/** No start and no new log-in brings back a speaker: nobody has asked to talk now. */
export const withoutSpeaker = stopWaiting.forAudio('output');

/** What waits in a group once it has lost a part of what it showed. */
export const startWaiting = (before: PanelGroup, after: PanelGroup): ClientView =>
  getStoredView({
    ...before,
    cameras: difference(before.cameras, after.cameras),
    audioInput: after.audioInput ? undefined : before.audioInput,
    audioOutput: after.audioOutput ? undefined : before.audioOutput,
    larger: undefined,
  });

/** The group with a view whose cameras have yet to come. The layout is there at once. */
export function withWaitingView(group: PanelGroup, view: ClientView, whole: KZWEB2.Layout): PanelGroup {
  const { layout, view: waiting } = reduceClientViewToMax(whole, view, []);
  return { ...withLayout(group, layout), waiting, larger: waiting === view ? undefined : view };
}

/** The group with what a view from a larger device has lost here, where this one has turned out to show more panels. */
export function withRegainedPanels(group: PanelGroup): PanelGroup {
  if (!group.larger) return group;
  const { layout, waiting, larger } = withWaitingView(group, group.larger, getClientViewLayout(group.larger));
  const { length } = group.layout;
  if (!waiting || layout.length <= length) return group;
  const move = (slot: number) => waiting.items[slot]?.index ?? slot;
  const cameras = group.cameras.map((shown) => ({ ...shown, slot: move(shown.slot) }));
  const late = (group.waiting?.items ?? []).map((item) => ({ ...item, index: move(item.index) }));
  const items = [...late, ...waiting.items.slice(length)];
  const { hidden, passing } = group;
  const moved = {
    ...withView(group, layout, cameras),
    larger,
    hidden,
    passing,
    picked: group.picked?.map(move),
    waiting: { name: '', size: 0, ...group.waiting, items }, // without the view's sound: the user has heard it by now
  };
  return withListedCameras(withWaiting(moved, stopWaiting.forLostSlots(moved)));
}

/** The group with those cameras that it was waiting for and that their recorders have listed by now. */
export function withListedCameras(before: PanelGroup): PanelGroup {
  const group = withLateView(before);
  const { waiting } = group;
  const listed = waiting?.items.flatMap((item) => findCamera(item) ?? []);
  if (!waiting || !listed?.length) return group;
  const stop = stopWaiting.forSlots(listed.map(({ slot }) => slot));
  return { ...withReturning(group, listed), waiting: stop(waiting) };
}

/** The same with its sound, which also waits for a device that can play it, or can talk. */
export function withListedAudio(group: PanelGroup): PanelGroup {
  const { waiting } = group;
  const { input, output } = waiting?.audio ?? {};
  const listed = {
    input: input && HostDeviceStore.getAudioPlaybackSupported() ? findAudioDevice(input) : undefined,
    output: output && HostDeviceStore.getAudioCaptureSupported() ? findAudioDevice(output) : undefined,
  };
  if (!waiting || !(listed.input || listed.output)) return group;
  return {
    ...group,
    audioInput: listed.input?.source ?? group.audioInput,
    audioOutput: listed.output?.source ?? group.audioOutput,
    waiting: without((_, place) => typeof place !== 'number' && listed[place] !== undefined)(waiting),
  };
}
