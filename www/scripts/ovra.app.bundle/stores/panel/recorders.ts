import { memoize, omit } from 'es-toolkit';
import type * as KZWEB2 from '../../../api-v2';
import { indexById } from '../../../api-v2/server/find';
import type { FetchedCameras } from '../../actions/ServerActions';
import { getLastingId, getMainStreams } from '../../libs/video/mainStreams';
import { ARRANGEMENT, isLiveAside, OWN_LIVE, PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { recorderCameraOf } from '../../types/Camera';
import type { LiveCamera } from '../../types/LiveCamera';
import { getServerKey, getServiceKey } from '../../types/StoreUtils';
import AudioDeviceStore from '../AudioDeviceStore';
import CameraStore from '../CameraStore';
import ServiceStore from '../ServiceStore';
import { isEmptied } from './arrangement';
import { withCameras, withoutItemsOf } from './groupChanges';
import { withoutOwned } from './hiddenPanels';
import { asListedNow } from './listedCamera';
import { bringBackArrangement, withOwnFocus } from './ownLiveView';
import { emptyGroup, initialGroups, type PanelGroup } from './PanelGroup';
import { changeGroup, changeGroups, getGroup, getOwnLiveId, type PanelState } from './PanelState';
import { withLateSound, withoutWishFor } from './sound';
import {
  startWaiting,
  stopWaiting,
  withLateView,
  withListedAudio,
  withListedCameras,
  withoutSpeaker,
  withRegainedPanels,
  withWaiting,
} from './waitingView';

/* What becomes of the panels as recorders come and go, and as they list what they have. */

const { live, videoPush, editView } = PanelGroupTypes;

/** The groups whose content somebody has chosen. Others follow the cameras by themselves. */
export const ARRANGED: readonly string[] = [live, OWN_LIVE, ARRANGEMENT, videoPush, editView];

/** Gives each group what it was waiting for. */
const complete = (state: PanelState, withListed: (group: PanelGroup) => PanelGroup) =>
  changeGroups(state, (group, id) => (ARRANGED.includes(id) ? withListed(group) : group));

/**
 * Every panel shows its camera as it is listed now, and what is still waiting comes back. A camera that isn't listed any more
 * keeps its place where somebody has chosen it.
 */
export function takeCameras(state: PanelState, { server, cameras }: FetchedCameras): PanelState {
  const serverKey = getServerKey(server);
  const findListed = indexById(cameras);
  const find = (source: KZWEB2.Camera) =>
    getServerKey(source.server) === serverKey ? findListed(source.id) : undefined;
  const isListed = ({ camera }: LiveCamera) => {
    const source = camera.serverKey === serverKey && recorderCameraOf(camera)?.sourceCamera;
    if (!source) return true;
    const id = getLastingId(source);
    const listed = findListed(id) ?? getMainStreams(cameras).get(`${id}`); // a main stream takes back its place
    return `${listed?.id}` === `${source.id}`;
  };
  const left = changeGroups(state, (group, id) => {
    if (!ARRANGED.includes(id) || group.cameras.every(isListed)) return group;
    const listed = withCameras(group, group.cameras.filter(isListed));
    return { ...listed, waiting: startWaiting(group, listed) };
  });
  return withOwnFocus(complete(renewCameras(left, find), withListedCameras));
}

/** A phone may say late that it is a tablet, and some can be unfolded. */
export const regainPanels = (state: PanelState): PanelState => complete(state, withRegainedPanels);

/** Recorders and cameras get other names in place. */
export function takeNames(state: PanelState): PanelState {
  const indexOf = memoize((server: KZWEB2.Server) => indexById(CameraStore.getSourceCameras(server)));
  return renewCameras(state, ({ server, id }) => indexOf(server)(id));
}

const renewCameras = (state: PanelState, find: Parameters<typeof asListedNow>[1]) =>
  changeGroups(state, (group) => {
    const cameras = group.cameras.map((shown) => asListedNow(shown, find));
    if (cameras.every((shown, index) => shown === group.cameras[index])) return group;
    const inFocus = cameras.find(({ slot }) => slot === group.focus?.slot);
    const focus = group.focus && inFocus ? { ...group.focus, camera: inFocus.camera } : group.focus;
    return { ...group, cameras, focus };
  });

/** What is heard or spoken to is known by the name that it has now. */
export const takeAudioDevices = (state: PanelState): PanelState =>
  complete(
    changeGroups(state, (group) => {
      const [audioInput, audioOutput] = [group.audioInput, group.audioOutput].map(asDeviceListedNow);
      const isAsBefore = audioInput === group.audioInput && audioOutput === group.audioOutput;
      return isAsBefore ? group : { ...group, audioInput, audioOutput };
    }),
    (group) => withListedAudio(withLateSound(group)),
  );

const asDeviceListedNow = (device: KZWEB2.AudioDevice | undefined) =>
  device && (AudioDeviceStore.getAudioDevice(device.server, device.id) ?? device);

export const takeViews = (state: PanelState): PanelState =>
  complete(state, (group) => withLateSound(withLateView(group)));

/** Another password or a lost connection is enough for a log-out: the live page gets its cameras back after the log-in. */
export const logOut = (state: PanelState, server: KZWEB2.Server): PanelState =>
  withoutItems(state, [getServerKey(server)], ARRANGED);

/** No more than a log-out from all its recorders: the user has changed its address or its log-in. */
export const disableService = (state: PanelState, service: KZWEB2.Service): PanelState =>
  withoutItems(state, [getServiceKey(service)], ARRANGED);

/** Nothing waits any more for what was arranged there. Whoever deletes the last web service begins anew. */
export function deleteService(state: PanelState, service: KZWEB2.Service): PanelState {
  const isLast = ServiceStore.getServices().every((other) => other === service);
  return giveUp(isLast ? beginAnew(state) : state, [getServiceKey(service)]);
}

function beginAnew(state: PanelState): PanelState {
  const { [live]: initial = emptyGroup } = initialGroups;
  const others = omit(state.groups, [ARRANGEMENT]);
  const groups = { ...others, [live]: initial, ...(isLiveAside(others) && { [OWN_LIVE]: initial }) };
  return { ...state, groups, liveArrangement: 'none', ownFocus: undefined };
}

/**
 * What the user has arranged, and a page that has others left, waits for them to switch the recorder on again. Where the application has
 * chosen the cameras, those of others take their panels.
 */
export function switchOff(state: PanelState, server: KZWEB2.Server): PanelState {
  const left = logOut(state, server);
  const id = getOwnLiveId(left);
  const group = getGroup(left, id);
  const isPageLeft = group.passing === 'page' && group.cameras.length > 0;
  if (left.liveArrangement === 'chosen' || isPageLeft) return left;
  return changeGroup(left, id, { ...withoutPlacesFor(group, [getServerKey(server)]), passing: undefined });
}

/** The group, in which nothing waits any more for some recorders and web services, be it that the layout hides it. */
const withoutPlacesFor = (group: PanelGroup, ownerKeys: readonly string[]): PanelGroup => ({
  ...withWaiting(group, stopWaiting.forOwners(ownerKeys)),
  hidden: group.hidden && withoutOwned(group.hidden, ownerKeys),
});

function giveUp(state: PanelState, ownerKeys: readonly string[]): PanelState {
  const ownLiveId = getOwnLiveId(state);
  let left = withoutItems(state, ownerKeys, [editView]);
  left = changeGroups(left, (group) => withoutWishFor(group, ownerKeys));
  left = changeGroups(left, (before, id) => {
    if (id === editView || !ARRANGED.includes(id)) return before;
    return { ...withoutPlacesFor(before, ownerKeys), view: undefined };
  });
  // Nothing is left of what was arranged there.
  const hasGone = !isEmptied(getGroup(state, ownLiveId)) && isEmptied(getGroup(left, ownLiveId));
  if (hasGone) left = changeGroup(left, ownLiveId, { passing: undefined }); // or the page would stay white
  const hiddenZoom = withoutOwned(left.hiddenZoom, ownerKeys);
  const remaining = { ...left, hiddenZoom, ...(hasGone && { liveArrangement: 'filled' as const }) };
  return isEmptied(getGroup(left, live)) ? bringBackArrangement(remaining) : remaining;
}

/**
 * Takes away the cameras and the sound of some recorders and web services.
 *
 * @param awaiting the groups that are to show them again as soon as they can
 */
const withoutItems = (state: PanelState, ownerKeys: readonly string[], awaiting: readonly string[]) =>
  changeGroups(state, (group, id) => {
    const left = withoutItemsOf(group, ownerKeys);
    if (left === group || !awaiting.includes(id)) return left;
    const waiting = startWaiting(group, left);
    return { ...left, waiting: id === editView ? waiting : withoutSpeaker(waiting) };
  });
