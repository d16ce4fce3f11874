import type * as KZWEB2 from '../../../api-v2';
import type { CameraName } from '../../actions/CameraActions';
import type { PanelSlot } from '../../actions/PanelActions';
import { OWN_LIVE, PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { getServerKey, getServiceKey } from '../../types/StoreUtils';
import ServiceStore from '../ServiceStore';
import { withCameraName, withoutItemsOf, withSlot } from './groupChanges';
import { asListedNow } from './listedCamera';
import { withOwnFocus } from './ownLiveView';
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
  withWaiting,
} from './waitingView';

/* What becomes of the panels as recorders come and go, and as they list what they have. */

const { live, videoPush, editView } = PanelGroupTypes;

/** The groups whose content somebody has chosen. Others follow the cameras by themselves. */
export const ARRANGED: readonly string[] = [live, OWN_LIVE, videoPush, editView];

const hasCameras = ({ cameras, waiting }: PanelGroup) =>
  cameras.length > 0 || (waiting !== undefined && waiting.items.length > 0);

/** Gives each group what it was waiting for. */
const complete = (state: PanelState, withListed: (group: PanelGroup) => PanelGroup) =>
  changeGroups(state, (group, id) => (ARRANGED.includes(id) ? withListed(group) : group));

/** What is still waiting comes back. */
export const takeCameras = (state: PanelState): PanelState =>
  withOwnFocus(complete(state, withListedCameras));

export const takeAudioDevices = (state: PanelState): PanelState =>
  complete(state, (group) => withListedAudio(withLateSound(group)));

export const takeViews = (state: PanelState): PanelState =>
  complete(state, (group) => withLateSound(withLateView(group)));

export const renameCamera = (state: PanelState, { camera, name }: CameraName): PanelState =>
  changeGroups(state, (group) => withCameraName(group, camera.key, name));

export function refreshCamera(
  state: PanelState,
  { id, slot, cameraKey }: PanelSlot & { cameraKey: string },
): PanelState {
  const group = getGroup(state, id);
  const shown = group.cameras.find((other) => other.slot === slot);
  if (shown?.camera.key !== cameraKey) return state;
  const camera = asListedNow(shown.camera);
  // Each panel that comes into sight asks for this, and the scroll view has thousands of cameras to put in order.
  if (camera === shown.camera) return state;
  if (camera) return changeGroup(state, id, withSlot(group, slot, { ...shown, camera }));
  const left = withSlot(group, slot);
  const waiting = ARRANGED.includes(id) ? startWaiting(group, left) : undefined;
  return changeGroup(state, id, { ...left, waiting });
}

/** Another password or a lost connection is enough for a log-out: the live page gets its cameras back after the log-in. */
export const logOut = (state: PanelState, server: KZWEB2.Server): PanelState =>
  withoutItems(state, [getServerKey(server)], ARRANGED);

/** No more than a log-out from all its recorders: the user has changed its address or its log-in. */
export const disableService = (state: PanelState, service: KZWEB2.Service): PanelState =>
  withoutItems(state, [getServiceKey(service)], ARRANGED);

/** Whoever deletes the last web service begins anew. */
export function deleteService(state: PanelState, service: KZWEB2.Service): PanelState {
  const isLast = ServiceStore.getServices().every((other) => other === service);
  if (!isLast) return state;
  const { [live]: initial = emptyGroup } = initialGroups;
  const groups = { ...state.groups, [live]: initial, [getOwnLiveId(state)]: initial };
  return { ...state, groups, liveArrangement: 'none', ownFocus: undefined };
}

/** The user has switched off a recorder, or has deleted a web service. */
export function giveUp(state: PanelState, ownerKeys: readonly string[]): PanelState {
  const ownLiveId = getOwnLiveId(state);
  let left = withoutItems(state, ownerKeys, [editView]);
  left = changeGroups(left, (group) => withoutWishFor(group, ownerKeys));
  for (const id of [live, OWN_LIVE, videoPush]) {
    const group = withWaiting(getGroup(left, id), stopWaiting.forOwners(ownerKeys));
    left = changeGroup(left, id, { ...group, view: undefined });
  }
  // Nothing is left of what was arranged there, and a recorder that is switched on again brings none of it back.
  const isEmptied = hasCameras(getGroup(state, ownLiveId)) && !hasCameras(getGroup(left, ownLiveId));
  return isEmptied ? { ...left, liveArrangement: 'filled' } : left;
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
