import { omit } from 'es-toolkit';
import type { EventContent, HeardEvent } from '../../actions/EventMonitoringActions';
import { ARRANGEMENT, isLiveAside, OWN_LIVE, PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { getListedKey } from '../../types/Camera';
import type { LiveCamera } from '../../types/LiveCamera';
import HostDeviceStore from '../HostDeviceStore';
import { withView } from './groupChanges';
import { hideZoom } from './hiddenPanels';
import { emptyGroup, type PanelGroup } from './PanelGroup';
import { changeGroup, getGroup, type PanelState } from './PanelState';
import { withSoundOfView } from './sound';
import { withStoredGroup } from './storedGroup';
import { withListedAudio, withListedCameras } from './waitingView';

/*
 * How the live page goes from what the user has there to something else, and back. Meanwhile theirs lies in a group by itself: what
 * they have arranged beneath a page of all cameras, a tour or the cameras of a door, and whatever they see beneath an event.
 */

const { live } = PanelGroupTypes;

const isAudible = HostDeviceStore.getAudioPlaybackSupported;

const soundOf = (group?: PanelGroup) => ({ audioInput: group?.audioInput, sound: group?.sound });

/** What comes back of a group. */
const contentOf = (group: PanelGroup) => {
  const { layout, selectedSlot, cameras, waiting, view, larger, hidden, picked, passing } = group;
  return { layout, selectedSlot, cameras, ...soundOf(group), waiting, view, larger, hidden, picked, passing };
};

const keepLive = (state: PanelState, id: string): PanelState => ({
  ...state,
  groups: { ...state.groups, [id]: { ...emptyGroup, ...contentOf(getGroup(state, live)) } },
});

/** Whether the pad comes along is for the focus to say. */
function giveBackLive(state: PanelState, id: string): PanelState {
  const group = getGroup(state, live);
  const own = getGroup(state, id);
  const { groups } = changeGroup(state, live, {
    ...withView(group, own.layout, own.cameras),
    ...contentOf(own),
    display: { ...group.display, ptz: false },
    focus: undefined,
  });
  return { ...state, groups: omit(groups, [id]) };
}

/** The user's own view is set aside for an event, unless it is. */
export function setAside(state: PanelState): PanelState {
  if (isLiveAside(state.groups)) return state;
  const { focus } = getGroup(state, live);
  return {
    ...keepLive(state, OWN_LIVE),
    ownFocus: focus && { slot: focus.slot, cameraKey: getListedKey(focus.camera) },
  };
}

/** The live page shows what an event calls for. With a view comes its sound, as with any other that follows the user's own. */
export function showEvent(state: PanelState, { panels, audioInput }: EventContent): PanelState {
  const aside = setAside(state);
  if (!panels) return aside;
  const own = getGroup(aside, OWN_LIVE);
  const anew = { ...own, sound: { asked: own.sound?.asked, isOverruled: false } };
  const ofView = (isAudible() && audioInput) || undefined;
  const heard = audioInput === undefined ? own : withSoundOfView(anew, ofView);
  return changeGroup(aside, live, {
    ...withView(getGroup(aside, live), panels.layout, panels.cameras),
    ...soundOf(heard),
    waiting: undefined,
    view: undefined,
    larger: undefined,
  });
}

/** The microphone of an event is heard in place of the user's, or no longer. */
export const hearEvent = (state: PanelState, { device }: HeardEvent): PanelState =>
  changeGroup(state, live, { eventInput: isAudible() ? device : undefined, unanswered: undefined });

/** The user's own view is back from beneath an event, which nobody answers any more. */
export const bringBack = (state: PanelState): PanelState =>
  isLiveAside(state.groups)
    ? withOwnFocus(changeGroup(giveBackLive(state, OWN_LIVE), live, { unanswered: undefined }))
    : state;

/** What the user has arranged makes room for something that passes. */
export const setArrangementAside = (state: PanelState): PanelState =>
  ARRANGEMENT in state.groups || isLiveAside(state.groups) ? state : keepLive(state, ARRANGEMENT);

/** What the user has arranged is back, as it was. */
export function bringBackArrangement(state: PanelState): PanelState {
  if (!(ARRANGEMENT in state.groups) || isLiveAside(state.groups)) return state;
  const back = giveBackLive(state, ARRANGEMENT);
  const passed = getGroup(state, live);
  if (passed.passing !== 'page') return back;
  return { ...back, hiddenZoom: hideZoom(state.hiddenZoom, passed, getGroup(back, live)) };
}

/** What the user had arranged is back, though they have arranged something else since then. */
export function takeBackArrangement(state: PanelState): PanelState {
  const { formerArrangement, groups } = state;
  const former = formerArrangement && withStoredGroup(getGroup(state, live), formerArrangement);
  if (!former) return state;
  const arrangement = withListedAudio(withListedCameras({ ...former, cameras: [], view: undefined }));
  const kept = { ...state, groups: { ...groups, [ARRANGEMENT]: arrangement }, formerArrangement: undefined };
  return { ...bringBackArrangement(kept), liveArrangement: 'chosen' };
}

/** The camera that was in focus is so again, as soon as the user's own view has it. */
export function withOwnFocus(state: PanelState): PanelState {
  const { groups, ownFocus } = state;
  const focus = isLiveAside(groups) ? undefined : findFocus(getGroup(state, live).cameras, ownFocus);
  return focus ? { ...changeGroup(state, live, { focus }), ownFocus: undefined } : state;
}

/** In the scroll view, another camera may have taken the slot meanwhile. */
function findFocus(cameras: readonly LiveCamera[], focus: PanelState['ownFocus']): PanelGroup['focus'] {
  const candidates = cameras.filter(({ camera }) => getListedKey(camera) === focus?.cameraKey);
  const { camera, slot } = candidates.find((shown) => shown.slot === focus?.slot) ?? candidates[0] ?? {};
  return camera && slot !== undefined ? { camera, slot, hasComeBack: true } : undefined;
}
