import { difference } from 'es-toolkit';
import type * as KZWEB2 from '../../../api-v2';
import { findById } from '../../../api-v2/server/find';
import { reduceClientViewToMax } from '../../libs/video/LayoutUtils';
import { getClientViewLayout, isScrollViewName, toClientView } from '../../libs/video/PanelGroupUtils';
import { type ClientView, filterClientView } from '../../types/ClientView';
import type { LiveCamera } from '../../types/LiveCamera';
import { getServerKey, isOwnedBy, isServerKeyForService } from '../../types/StoreUtils';
import AudioDeviceStore from '../AudioDeviceStore';
import { hasListedServers } from '../aggregators/Service';
import { findAudioDevice, findCamera } from '../aggregators/View';
import CameraStore from '../CameraStore';
import HostDeviceStore from '../HostDeviceStore';
import ServerStore from '../ServerStore';
import ServiceStore from '../ServiceStore';
import StatusStore from '../StatusStore';
import { withLayout, withReturning } from './groupChanges';
import type { PanelGroup } from './PanelGroup';

/*
 * At the start the whole live view of the run before is waiting, after a log-out the cameras of that recorder, and of a
 * view of this device that the user opens whatever its recorders have yet to list. Each camera and audio device keeps its
 * place, and stays in what is stored, until it is shown, or gone from its recorder, or the user has decided otherwise. So a
 * recorder that is out of reach once loses nothing, and one that answers late disturbs nothing.
 *
 * A view that the user changes in the editor begins in the same way. There nothing but the user ends the waiting, since
 * what is missing when they save the view is missing for good.
 */

type Test = Parameters<typeof filterClientView>[1];

const without = (isOver: Test) => (view: ClientView) =>
  filterClientView(view, (reference, place) => !isOver(reference, place));

/** The changes of a waiting view. */
export const stopWaiting = {
  forAll: () => undefined,

  forSlots: (slots: readonly number[]) =>
    without((_, place) => typeof place === 'number' && slots.includes(place)),

  /** For a layout with fewer panels. */
  forSlotsFrom: (length: number) => without((_, place) => typeof place === 'number' && place >= length),

  forAudio: (direction: 'input' | 'output') => without((_, place) => place === direction),

  forOwners: (ownerKeys: readonly string[]) => without(({ serverKey }) => isOwnedBy(serverKey, ownerKeys)),

  forUnlistedCameras: (server: KZWEB2.Server, listed: readonly KZWEB2.Camera[]) =>
    without(
      ({ serverKey, item }, place) =>
        typeof place === 'number' && serverKey === getServerKey(server) && !findById(listed, item),
    ),

  /** The speaker goes in any case: no start brings one back. */
  forUnlistedAudio: (server: KZWEB2.Server, listed: readonly KZWEB2.AudioDevice[]) =>
    without(
      ({ serverKey, item }, place) =>
        serverKey === getServerKey(server) &&
        (place === 'output' || (place === 'input' && !findById(listed, item))),
    ),
};

/**
 * The group, which shows a view of this device already, with what the view's recorders have yet to list. Nothing more
 * comes from a recorder that has answered, is switched off, or is gone from its web service. No view brings a speaker.
 */
export function withLateItems(group: PanelGroup, view: ClientView): PanelGroup {
  const { waiting, larger } = withWaitingView(group, view, getClientViewLayout(view));
  const stop = without(
    ({ serverKey }, place) => place === 'output' || hasListed(serverKey, place) || !mayAnswer(serverKey),
  );
  return { ...group, waiting: waiting && stop(waiting), larger };
}

const hasListed = (serverKey: string, place: Parameters<Test>[1]) =>
  serverKey in
  (typeof place === 'number' ? CameraStore.getState().cameras : AudioDeviceStore.getState().audioDevices);

function mayAnswer(serverKey: string): boolean {
  const server = ServerStore.getServerByKey(serverKey);
  if (server) return ServerStore.isEnabled(server);
  return ServiceStore.getEnabledServices().some(
    (service) => !hasListedServers(service) && isServerKeyForService(serverKey, service),
  );
}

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

/** The group with those cameras that it was waiting for and that their recorders have listed by now. */
export function withListedCameras(group: PanelGroup): PanelGroup {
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

/** What a group shows, together with what it is waiting for. */
export function getStoredView(group: PanelGroup): ClientView {
  const { name } = group.layout;
  return toClientView(
    name,
    isScrollViewName(name) ? { ...group, cameras: getOwnOfScrollView(group) } : group,
  );
}

/**
 * The scroll view shows every camera anyway. Of thousands, only those are worth writing down at each change that show
 * what the user has chosen, and those on the screen, whose recorders the next start brings up first.
 */
function getOwnOfScrollView({ cameras }: PanelGroup): readonly LiveCamera[] {
  const onScreen = StatusStore.getVisiblePanels();
  return cameras.filter(({ slot, roi, digitalPtzType }) => roi || digitalPtzType || onScreen.includes(slot));
}
