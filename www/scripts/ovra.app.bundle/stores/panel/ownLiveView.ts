import { omit } from 'es-toolkit';
import type { EventContent, HeardEvent } from '../../actions/EventMonitoringActions';
import { isLiveAside, OWN_LIVE, PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { getListedKey } from '../../types/Camera';
import type { LiveCamera } from '../../types/LiveCamera';
import HostDeviceStore from '../HostDeviceStore';
import { withView } from './groupChanges';
import { emptyGroup, type PanelGroup } from './PanelGroup';
import { changeGroup, getGroup, type PanelState } from './PanelState';

/*
 * How the live page goes from the user's own view to that of an event, and back. Meanwhile the own one lies in a group by
 * itself.
 */

const { live } = PanelGroupTypes;

const isAudible = HostDeviceStore.getAudioPlaybackSupported;

const soundOf = (group?: PanelGroup) => ({ audioInput: group?.audioInput, sound: group?.sound });

/** The user's own view is set aside, unless it is. */
export function setAside(state: PanelState): PanelState {
  const { groups } = state;
  if (isLiveAside(groups)) return state;
  const group = getGroup(state, live);
  const { layout, selectedSlot, cameras, focus, waiting, view, larger } = group;
  const own = { ...emptyGroup, layout, selectedSlot, cameras, ...soundOf(group), waiting, view, larger };
  return {
    ...state,
    groups: { ...groups, [OWN_LIVE]: own },
    ownFocus: focus && { slot: focus.slot, cameraKey: getListedKey(focus.camera) },
  };
}

/** The live page shows what an event calls for. Where that has no say in the sound, the user hears their own. */
export function showEvent(state: PanelState, { panels, audioInput }: EventContent): PanelState {
  const aside = setAside(state);
  if (!panels) return aside;
  const ofEvent = { audioInput: (isAudible() && audioInput) || undefined, sound: undefined };
  return changeGroup(aside, live, {
    ...withView(getGroup(aside, live), panels.layout, panels.cameras),
    ...(audioInput === undefined ? soundOf(getGroup(aside, OWN_LIVE)) : ofEvent),
    waiting: undefined,
    view: undefined,
    larger: undefined,
  });
}

/** The microphone of an event is heard in place of the user's, or no longer. */
export const hearEvent = (state: PanelState, { device }: HeardEvent): PanelState =>
  changeGroup(state, live, { eventInput: isAudible() ? device : undefined, unanswered: undefined });

/** The user's own view is back. Whether the pad comes along is for the focus to say. */
export function bringBack(state: PanelState): PanelState {
  if (!isLiveAside(state.groups)) return state;
  const group = getGroup(state, live);
  const own = getGroup(state, OWN_LIVE);
  const { layout, cameras, selectedSlot, waiting, view, larger } = own;
  const { groups } = changeGroup(state, live, {
    ...withView(group, layout, cameras),
    display: { ...group.display, ptz: false },
    selectedSlot,
    focus: undefined,
    ...soundOf(own),
    unanswered: undefined,
    waiting,
    view,
    larger,
  });
  return withOwnFocus({ ...state, groups: omit(groups, [OWN_LIVE]) });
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
