import { pick, range } from 'es-toolkit';
import type {
  AppliedView,
  PanelCamera,
  PanelCameras,
  PanelFilling,
  PanelLayout,
  PanelRoi,
  PanelSlot,
  PanelSwap,
} from '../../actions/PanelActions';
import { PageTypes } from '../../libs/PageTypes';
import { isLiveAside, PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { getClientViewLayout, isScrollViewName } from '../../libs/video/PanelGroupUtils';
import type { Camera } from '../../types/Camera';
import type { ClientView } from '../../types/ClientView';
import type { LiveCamera } from '../../types/LiveCamera';
import type { ClientViewData, ViewData } from '../../types/ViewData';
import ApplicationStore from '../ApplicationStore';
import HostDeviceStore from '../HostDeviceStore';
import { withCameras, withLayout, withRoi, withSlot, withSwappedPanels, withView } from './groupChanges';
import { hideZoom, withListedPanels } from './hiddenZoom';
import type { PanelGroup } from './PanelGroup';
import {
  changeGroup,
  getGroup,
  getInitialGroup,
  getOwnLiveId,
  type PanelState,
  replaceGroup,
} from './PanelState';
import { withSoundOfView } from './sound';
import {
  isSlotTaken,
  stopWaiting,
  withLateItems,
  withLateView,
  withListedAudio,
  withListedCameras,
  withPlaces,
  withWaiting,
  withWaitingView,
} from './waitingView';

/*
 * Which layout a group has, and which camera each of its panels shows. Whatever the user decides of that goes through
 * `arrange`.
 */

const { live, editView } = PanelGroupTypes;

/** A change of the panels that counts as the user's. To choose a sound arranges nothing. */
function arrange(state: PanelState, id: string, group: PanelGroup): PanelState {
  const arranged = changeGroup(state, id, { ...group, view: undefined, larger: undefined });
  // While an event has the live page, its tour changes the panels as well.
  return id === live && !isLiveAside(state.groups)
    ? { ...arranged, liveArrangement: 'chosen', ownFocus: undefined }
    : arranged;
}

/** The same of one panel. In the scroll view a number stands for another camera as soon as one joins. */
export function arrangeSlot(state: PanelState, id: string, slot: number, shown?: LiveCamera): PanelState {
  const group = withSlot(getGroup(state, id), slot, shown);
  return arrange(state, id, isScrollViewName(group.layout.name) ? group : withoutWaitingSlot(group, slot));
}

const withoutWaitingSlot = (group: PanelGroup, slot: number) =>
  withWaiting(group, stopWaiting.forSlots([slot]));

/** Everything at once: no panel shows a camera of one view in the layout of another. */
export function setView(state: PanelState, data: AppliedView<ViewData>): PanelState {
  const shown = show(state, data);
  const view = pick(data, ['view', 'whole', 'historyName', 'ownerKey']);
  return changeGroup(shown, data.id, withLateView({ ...getGroup(shown, data.id), view }));
}

/** What its recorders have yet to list takes its place when it comes. */
export function setClientView(state: PanelState, data: AppliedView<ClientViewData>): PanelState {
  const shown = show(state, data);
  return changeGroup(shown, data.id, withLateItems(getGroup(shown, data.id), data.view));
}

function show(state: PanelState, { id, layout, cameras, audio }: AppliedView): PanelState {
  const isAudible = HostDeviceStore.getAudioPlaybackSupported();
  const group = withSoundOfView(getGroup(state, id), isAudible ? audio?.source : undefined);
  return arrange(state, id, withView(group, layout, cameras));
}

/** Everything at once: no panel shows anything of the view that was edited before. */
export function editClientView(state: PanelState, view: ClientView): PanelState {
  const group = withWaitingView(getInitialGroup(editView), view, getClientViewLayout(view));
  return replaceGroup(state, editView, withListedAudio(withListedCameras(group)));
}

/** Only what has no panel any more goes, whether its recorder has listed it or not. */
export function setLayout(state: PanelState, { id, layout }: PanelLayout): PanelState {
  const before = getGroup(state, id);
  if (before.layout === layout) return state;
  const changed = withLayout(before, layout);
  // In the scroll view every camera has a panel, however late it comes.
  const isScrollView = isScrollViewName(layout.name);
  const after = isScrollView ? changed : withWaiting(changed, stopWaiting.forLostSlots(changed));
  // With fewer panels, a part of the recorders' view has gone, and a late list mustn't bring it back.
  const view = isScrollView || layout.length < before.layout.length ? undefined : before.view;
  const arranged = changeGroup(arrange(state, id, after), id, { view });
  if (id !== live) return arranged;
  // Where no camera has been yet, the first ones are still to come.
  const liveArrangement = state.liveArrangement === 'none' ? 'none' : arranged.liveArrangement;
  return { ...arranged, liveArrangement, hiddenZoom: hideZoom(state.hiddenZoom, before, after) };
}

export function setCamera(state: PanelState, { id, camera, slot, ...shown }: PanelCamera): PanelState {
  const place = slot ?? findSlot(getGroup(state, id), camera);
  return arrangeSlot(state, id, place, camera && { ...shown, camera, slot: place });
}

/**
 * Where a camera goes that was given no slot: it stays where it is shown already, or else goes behind the first run of taken
 * panels, or to the beginning. A panel that waits for a recorder that is switched off is free: it may wait for ever.
 */
export function findSlot(group: PanelGroup, camera?: Camera): number {
  const shown = group.cameras.find((each) => each.camera.key === camera?.key);
  if (shown) return shown.slot;
  const expected = withWaiting(group, stopWaiting.forSwitchedOff);
  const isTaken = (slot: number) => isSlotTaken(expected, slot);
  return range(1, group.layout.length).find((slot) => isTaken(slot - 1) && !isTaken(slot)) ?? 0;
}

export const deleteCamera = (state: PanelState, { id, slot }: PanelSlot): PanelState =>
  arrangeSlot(state, id, slot);

export function setCameras(state: PanelState, { id, cameras, isPage, missing }: PanelCameras): PanelState {
  const before = getGroup(state, id);
  const isScrollView = isScrollViewName(before.layout.name);
  if (isPage || isScrollView) {
    const listed = withListedPanels(before, cameras, state.hiddenZoom);
    const after = isScrollView ? listed : { ...listed, waiting: undefined };
    return { ...arrange(state, id, after), hiddenZoom: hideZoom(state.hiddenZoom, before, after) };
  }
  const group = { ...withCameras(before, cameras), waiting: undefined };
  return arrange(state, id, missing ? withPlaces(group, missing) : group);
}

/** What is shown already stays where it is, and what may come back finds its panel. */
export function fillPanels(state: PanelState, { id: shown, cameras, keptFree }: PanelFilling): PanelState {
  const id = shown === live ? getOwnLiveId(state) : shown;
  const group = withWaiting(getGroup(state, id), stopWaiting.forGone);
  const free = range(group.layout.length).filter((slot) => slot !== keptFree && !isSlotTaken(group, slot));
  const missing = cameras.filter(({ key }) => group.cameras.every(({ camera }) => camera.key !== key));
  const added = free.flatMap((slot, index) => {
    const camera = missing[index];
    return camera ? { camera, slot } : [];
  });
  if (state.liveArrangement === 'chosen' || added.length === 0) return state;
  const filled = changeGroup(state, id, withCameras(group, [...group.cameras, ...added]));
  return { ...filled, liveArrangement: 'filled' };
}

export const swapPanels = (state: PanelState, { id, slot, target }: PanelSwap): PanelState =>
  arrange(state, id, withSwappedPanels(getGroup(state, id), slot, target));

export function clearPanelGroup(state: PanelState, id: string): PanelState {
  const silence = { audioInput: undefined, audioOutput: undefined, sound: undefined };
  return arrange(state, id, withCameras({ ...getGroup(state, id), ...silence, waiting: undefined }, []));
}

/** Whoever enlarges a picture still sees the same view. */
export function setPanelRoi(state: PanelState, change: PanelRoi): PanelState {
  const { id, slot } = change;
  const group = getGroup(state, id);
  if (!group.cameras.some((shown) => shown.slot === slot)) return state;
  const enlarged = withRoi(group, change);
  const isScrollView = isScrollViewName(group.layout.name);
  const arranged = arrange(state, id, isScrollView ? enlarged : withoutWaitingSlot(enlarged, slot));
  return changeGroup(arranged, id, { view: group.view, larger: group.larger });
}

export const fitPanelRoi = (state: PanelState, change: PanelRoi): PanelState =>
  changeGroup(state, change.id, withRoi(getGroup(state, change.id), change));

/** The panels of the editor go with its page, unless the way back leads there. Their digital-PTZ views go with them. */
export function followPage(state: PanelState): PanelState {
  const isEditing = ApplicationStore.getState().pageHistory.includes(PageTypes.editView);
  const initial = getInitialGroup(editView);
  return isEditing || getGroup(state, editView) === initial ? state : replaceGroup(state, editView, initial);
}
