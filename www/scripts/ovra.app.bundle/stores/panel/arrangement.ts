import { omit, pick, range } from 'es-toolkit';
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
import { ARRANGEMENT, isLiveAside, PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { getClientViewLayout, isScrollViewName } from '../../libs/video/PanelGroupUtils';
import type { Camera } from '../../types/Camera';
import type { ClientView } from '../../types/ClientView';
import type { LiveCamera } from '../../types/LiveCamera';
import type { ClientViewData, ViewData } from '../../types/ViewData';
import ApplicationStore from '../ApplicationStore';
import HostDeviceStore from '../HostDeviceStore';
import { withCameras, withPick, withRoi, withSlot, withSwappedPanels, withView } from './groupChanges';
import {
  hideReplaced,
  hideZoom,
  keyOfHidden,
  keyOfItem,
  withListedPanels,
  withOtherLayout,
} from './hiddenPanels';
import { setArrangementAside } from './ownLiveView';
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
import { toStoredGroup } from './storedGroup';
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
 * Which layout a group has, and which camera each of its panels shows. What the user picks, moves or clears on the live page, or opens
 * there, is their arrangement, and goes through `arrange`. It lies beneath whatever only passes (`pass`), and comes back after it. Zoom
 * and layouts change what is there (`change`), be it the one or the other.
 */

const { live, editView } = PanelGroupTypes;

/** While an event has the live page, nothing there is the user's. */
const isOwn = ({ groups }: PanelState, id: string) => id === live && !isLiveAside(groups);

function change(state: PanelState, id: string, group: PanelGroup): PanelState {
  const changed = changeGroup(state, id, { ...group, view: undefined, larger: undefined });
  return isOwn(state, id) ? { ...changed, ownFocus: undefined } : changed;
}

function arrange(state: PanelState, id: string, group: PanelGroup): PanelState {
  const arranged = change(state, id, { ...group, passing: undefined });
  if (!isOwn(state, id)) return arranged;
  const { [ARRANGEMENT]: former, ...groups } = arranged.groups;
  const isLost = former !== undefined && isLiveArranged(state);
  // Whoever changes several panels may still want back what was there before the first.
  const formerArrangement = isLost ? toStoredGroup(former) : state.formerArrangement;
  return { ...arranged, groups, liveArrangement: 'chosen', formerArrangement };
}

/** Whether the application chooses the cameras of the user's own view, and hasn't been sent to another page of them. */
export const isFilledByItself = (state: PanelState): boolean =>
  state.liveArrangement !== 'chosen' && getGroup(state, getOwnLiveId(state)).passing !== 'page';

/** Whether the user has arranged something, and hasn't cleared it. */
export const isLiveArranged = (state: PanelState): boolean =>
  state.liveArrangement === 'chosen' && !isEmptied(getGroup(state, getOwnLiveId(state)));

/** Who has arranged nothing turns the pages, and finds the last one there the next time. */
function pass(state: PanelState, id: string, group: PanelGroup, passing: PanelGroup['passing']): PanelState {
  if (!isOwn(state, id)) return change(state, id, group);
  const isLastingPage = passing === 'page' && !isLiveArranged(state);
  if (isLastingPage) {
    const { groups, ...others } = change(state, id, { ...group, passing });
    return { ...others, groups: omit(groups, [ARRANGEMENT]), liveArrangement: 'filled' };
  }
  return change(setArrangementAside(state), id, { ...group, passing });
}

/** Another picture in one panel. In the scroll view a number stands for another camera as soon as one joins. */
export function changeSlot(state: PanelState, id: string, slot: number, shown?: LiveCamera): PanelState {
  return change(state, id, withOnlySlot(getGroup(state, id), slot, shown));
}

function withOnlySlot(group: PanelGroup, slot: number, shown?: LiveCamera): PanelGroup {
  const changed = withSlot(group, slot, shown);
  return isScrollViewName(group.layout.name) ? changed : withoutWaitingSlot(changed, slot);
}

const withoutWaitingSlot = (group: PanelGroup, slot: number) =>
  withWaiting(group, stopWaiting.forSlots([slot]));

/** Everything at once: no panel shows a camera of one view in the layout of another. */
export function setView(state: PanelState, data: AppliedView<ViewData>): PanelState {
  const group = withAppliedView(getGroup(state, data.id), data);
  const shown = data.isStep ? pass(state, data.id, group, 'visit') : arrange(state, data.id, group);
  const view = pick(data, ['view', 'whole', 'historyName', 'ownerKeys']);
  const late = withLateView({ ...getGroup(shown, data.id), view });
  return changeGroup(shown, data.id, data.isStep ? late : withAllPicked(late));
}

/** What its recorders have yet to list takes its place when it comes. */
export function setClientView(state: PanelState, data: AppliedView<ClientViewData>): PanelState {
  const shown = arrange(state, data.id, withAppliedView(getGroup(state, data.id), data));
  return changeGroup(shown, data.id, withAllPicked(withLateItems(getGroup(shown, data.id), data.view)));
}

/** Whoever opens a view or a group has picked all that it shows. */
const withAllPicked = (group: PanelGroup): PanelGroup => ({
  ...group,
  picked: range(group.layout.length).filter((slot) => isSlotTaken(group, slot)),
});

function withAppliedView(group: PanelGroup, { layout, cameras, audio }: AppliedView): PanelGroup {
  const isAudible = HostDeviceStore.getAudioPlaybackSupported();
  return withView(withSoundOfView(group, isAudible ? audio?.source : undefined), layout, cameras);
}

/** Everything at once: no panel shows anything of the view that was edited before. */
export function editClientView(state: PanelState, view: ClientView): PanelState {
  const group = withWaitingView(getInitialGroup(editView), view, getClientViewLayout(view));
  return replaceGroup(state, editView, withListedAudio(withListedCameras(group)));
}

/** All pages have one layout, and so has the user's own arrangement, which is one of them. */
export function setLayout(state: PanelState, chosen: PanelLayout): PanelState {
  const changed = setGroupLayout(state, chosen);
  const isOfArrangement =
    chosen.id === live && getGroup(state, live).passing === 'page' && ARRANGEMENT in state.groups;
  return isOfArrangement ? setGroupLayout(changed, { ...chosen, id: ARRANGEMENT }) : changed;
}

/** No camera is lost with its panel, and new panels get some of the next ones, unless the user has cleared all. */
function setGroupLayout(state: PanelState, { id, layout, next = [] }: PanelLayout): PanelState {
  const before = getGroup(state, id);
  if (before.layout === layout) return state;
  const changed = withOtherLayout(before, layout, next.length > 0);
  const isScrollView = isScrollViewName(layout.name);
  const after = isScrollView || isEmptied(changed) ? changed : withFreePanelsFilled(changed, next);
  // With fewer panels, a part of the recorders' view has gone, and a late list mustn't bring it back.
  const view = isScrollView || layout.length < before.layout.length ? undefined : before.view;
  const shown = changeGroup(change(state, id, after), id, { view });
  return id === live ? { ...shown, hiddenZoom: hideZoom(state.hiddenZoom, before, after) } : shown;
}

/** Whether nothing is left, not even beneath a smaller layout. */
export const isEmptied = ({ cameras, waiting, hidden }: PanelGroup) =>
  [cameras, waiting?.items, hidden].every((panels = []) => panels.length === 0);

/** Whoever picks a camera that has had no panel wants it there, and not once more in the next layout. */
export function setCamera(state: PanelState, { id, camera, slot, ...shown }: PanelCamera): PanelState {
  const before = getGroup(state, id);
  const place = slot ?? findSlot(before, camera);
  if (!camera) return deleteCamera(state, { id, slot: place });
  const key = keyOfHidden(camera);
  const kept = { ...before, ...hideReplaced(before, place, key) };
  const group = withPick(withOnlySlot(kept, place, { ...shown, camera, slot: place }), place);
  return arrange(state, id, { ...group, hidden: group.hidden?.filter((panel) => keyOfItem(panel) !== key) });
}

/**
 * Where a camera goes that was given no slot: it stays where it is shown already, or else goes behind the first run of taken
 * panels, or to the beginning. A panel is free that waits for a recorder that is switched off, or for a camera that has gone: it may wait
 * for ever. Where all are taken, what the user has picked last stays longest.
 */
export function findSlot(group: PanelGroup, camera?: Camera): number {
  const shown = group.cameras.find((each) => each.camera.key === camera?.key);
  if (shown) return shown.slot;
  const expected = withWaiting(withWaiting(group, stopWaiting.forSwitchedOff), stopWaiting.forGone);
  const slots = range(group.layout.length);
  const isTaken = (slot: number) => isSlotTaken(expected, slot);
  if (!slots.every(isTaken))
    return slots.find((slot) => slot > 0 && isTaken(slot - 1) && !isTaken(slot)) ?? 0;
  const { picked = [] } = group;
  return (
    [...slots.filter((slot) => !picked.includes(slot)), ...picked].find((slot) => slots.includes(slot)) ?? 0
  );
}

export function deleteCamera(state: PanelState, { id, slot }: PanelSlot): PanelState {
  const group = withOnlySlot(getGroup(state, id), slot);
  return arrange(state, id, { ...group, picked: group.picked?.filter((other) => other !== slot) });
}

export function setCameras(state: PanelState, shown: PanelCameras): PanelState {
  const { id, cameras, layout, passing, missing } = shown;
  const before = getGroup(state, id);
  if (passing === 'page') return showPage(state, id, cameras);
  if (passing === 'visit') {
    const visited = { ...withView(before, layout ?? before.layout, cameras), waiting: undefined };
    return pass(state, id, visited, passing);
  }
  if (isScrollViewName(before.layout.name)) {
    const after = withListedPanels(before, cameras, state.hiddenZoom);
    return { ...change(state, id, after), hiddenZoom: hideZoom(state.hiddenZoom, before, after) };
  }
  const group = { ...withCameras(before, cameras), waiting: undefined, hidden: undefined };
  return arrange(state, id, withAllPicked(missing ? withPlaces(group, missing) : group));
}

/** On a page of all cameras, each is as the user has left it. */
function showPage(state: PanelState, id: string, cameras: readonly LiveCamera[]): PanelState {
  const before = getGroup(state, id);
  const listed = withListedPanels(before, cameras, state.hiddenZoom);
  const after = { ...withView(before, before.layout, listed.cameras), waiting: undefined };
  return { ...pass(state, id, after, 'page'), hiddenZoom: hideZoom(state.hiddenZoom, before, after) };
}

/** What is shown already stays where it is, and what may come back finds its panel. What the layout hides may take a free one. */
export function fillPanels(state: PanelState, { id: shown, cameras, keptFree }: PanelFilling): PanelState {
  if (!isFilledByItself(state)) return state;
  const id = shown === live ? getOwnLiveId(state) : shown;
  const group = getGroup(state, id);
  const expected = { ...withWaiting(group, stopWaiting.forGone), hidden: undefined };
  const filled = withFreePanelsFilled(expected, cameras, keptFree);
  if (filled.cameras.length === group.cameras.length) return state;
  const known = new Set(filled.cameras.map(({ camera }) => keyOfHidden(camera)));
  const hidden = group.hidden?.filter((panel) => !known.has(keyOfItem(panel)));
  return { ...changeGroup(state, id, { ...filled, hidden }), liveArrangement: 'filled' };
}

function withFreePanelsFilled(group: PanelGroup, cameras: readonly Camera[], keptFree?: number): PanelGroup {
  const free = range(group.layout.length).filter((slot) => slot !== keptFree && !isSlotTaken(group, slot));
  const known = new Set([
    ...group.cameras.map(({ camera }) => keyOfHidden(camera)),
    ...(group.hidden ?? []).map(keyOfItem),
  ]);
  const missing = cameras.filter((camera) => !known.has(keyOfHidden(camera)));
  const added = free.flatMap((slot, index) => {
    const camera = missing[index];
    return camera ? { camera, slot } : [];
  });
  return withCameras(group, [...group.cameras, ...added]);
}

export const swapPanels = (state: PanelState, { id, slot, target }: PanelSwap): PanelState =>
  arrange(state, id, withSwappedPanels(getGroup(state, id), slot, target));

export function clearPanelGroup(state: PanelState, id: string): PanelState {
  const silence = { audioInput: undefined, audioOutput: undefined, sound: undefined };
  const group = {
    ...getGroup(state, id),
    ...silence,
    waiting: undefined,
    hidden: undefined,
    picked: undefined,
  };
  return arrange(state, id, withCameras(group, []));
}

/** Whoever enlarges a picture still sees the same view. */
export function setPanelRoi(state: PanelState, zoom: PanelRoi): PanelState {
  const { id, slot } = zoom;
  const group = getGroup(state, id);
  if (!group.cameras.some((shown) => shown.slot === slot)) return state;
  const enlarged = withRoi(group, zoom);
  const isScrollView = isScrollViewName(group.layout.name);
  const changed = change(state, id, isScrollView ? enlarged : withoutWaitingSlot(enlarged, slot));
  return changeGroup(changed, id, { view: group.view, larger: group.larger });
}

export const fitPanelRoi = (state: PanelState, zoom: PanelRoi): PanelState =>
  changeGroup(state, zoom.id, withRoi(getGroup(state, zoom.id), zoom));

/** The panels of the editor go with its page, unless the way back leads there. Their digital-PTZ views go with them. */
export function followPage(state: PanelState): PanelState {
  const isEditing = ApplicationStore.getState().pageHistory.includes(PageTypes.editView);
  const initial = getInitialGroup(editView);
  return isEditing || getGroup(state, editView) === initial ? state : replaceGroup(state, editView, initial);
}
