import { omit } from 'es-toolkit';
import type * as KZWEB2 from '../../../api-v2';
import type { EventContent } from '../../actions/EventMonitoringActions';
import { isLiveAside, OWN_LIVE, PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { getListedKey } from '../../types/Camera';
import type { LiveCamera } from '../../types/LiveCamera';
import { withView } from './groupChanges';
import { emptyGroup, type PanelGroup } from './PanelGroup';

/*
 * How the live page goes from the user's own view to that of an event, and back. Meanwhile the own one lies in a group by
 * itself.
 */

export type PanelGroups = Readonly<Record<string, PanelGroup>>;

/** All that event monitoring changes when it takes the live page, or gives it back. */
export type LiveViews = {
  /** By id. */
  groups: PanelGroups;
  /** The panel that is to be in focus again once the user's own live view is back, and its camera, too. */
  ownFocus?: { slot: number; cameraKey: string };
  /** What an event lets the user hear, unless they have opened a view since. */
  eventSound?: KZWEB2.AudioDevice;
  /**
   * Who has arranged the live page, also in an earlier run: nobody yet, the application, which has put the first cameras
   * there and goes on with the free panels, or the user.
   */
  liveArrangement: 'none' | 'filled' | 'chosen';
};

const { live } = PanelGroupTypes;

/** Earlier versions didn't store it. */
export const readArrangement = (stored: unknown): LiveViews['liveArrangement'] =>
  stored === 'none' || stored === 'filled' ? stored : 'chosen';

/** Every panel listens, so the groups stay the same record where the values are there already. */
export function withFields(groups: PanelGroups, id: string, fields: Partial<PanelGroup>): PanelGroups {
  const group = groups[id] ?? emptyGroup;
  const isThere = Object.entries(fields).every(([name, value]) => group[name as keyof PanelGroup] === value);
  return isThere ? groups : { ...groups, [id]: { ...group, ...fields } };
}

const soundOf = (group?: PanelGroup) => ({ audioInput: group?.audioInput, sound: group?.sound });

/** The user's own view is set aside, unless it is. */
export function withOwnViewAside(views: LiveViews): LiveViews {
  const { groups } = views;
  if (isLiveAside(groups)) return views;
  const { [live]: group = emptyGroup } = groups;
  const { layout, selectedSlot, cameras, focus, waiting, view, larger } = group;
  const own = { ...emptyGroup, layout, selectedSlot, cameras, ...soundOf(group), waiting, view, larger };
  return {
    ...views,
    groups: { ...groups, [OWN_LIVE]: own },
    ownFocus: focus && { slot: focus.slot, cameraKey: getListedKey(focus.camera) },
  };
}

/** The live page shows what an event calls for. */
export function withEvent(
  views: LiveViews,
  { panels, audioInput }: EventContent,
  isAudible: boolean,
): LiveViews {
  const aside = withOwnViewAside(views);
  const { [live]: group = emptyGroup, [OWN_LIVE]: own } = aside.groups;
  const shown = panels && {
    ...withView(group, panels.layout, panels.cameras),
    waiting: undefined,
    view: undefined,
    larger: undefined,
  };
  const groups = withFields(aside.groups, live, { ...shown });
  if (audioInput !== undefined) {
    const eventSound = (isAudible && audioInput) || undefined;
    const fields = { audioInput: eventSound, sound: undefined };
    return { ...aside, groups: withFields(groups, live, fields), eventSound };
  }
  if (!panels || !aside.eventSound) return { ...aside, groups };
  // The sound of the event before would be heard as that of this picture.
  return { ...aside, groups: withFields(groups, live, soundOf(own)), eventSound: undefined };
}

/** What an event has left on the live page is the user's own view from now on, but nobody has asked for its sound. */
export function withEventKept(views: LiveViews): LiveViews {
  const { [live]: group = emptyGroup, [OWN_LIVE]: own } = views.groups;
  if (!own) return views;
  const isEventSound = group.audioInput !== undefined && group.audioInput === views.eventSound;
  const groups = withFields(views.groups, live, isEventSound ? soundOf(own) : {});
  return { ...views, groups: omit(groups, [OWN_LIVE]), liveArrangement: 'chosen', ownFocus: undefined };
}

/** The user's own view is back. The pad stays off: whoever steered the camera has long let it go. */
export function withOwnViewBack(views: LiveViews): LiveViews {
  const { [live]: group = emptyGroup, [OWN_LIVE]: own } = views.groups;
  if (!own) return views;
  const { layout, cameras, selectedSlot, waiting, view, larger } = own;
  const groups = withFields(views.groups, live, {
    ...withView(group, layout, cameras),
    display: { ...group.display, ptz: false },
    selectedSlot,
    focus: undefined,
    ...soundOf(own),
    waiting,
    view,
    larger,
  });
  return withOwnFocus({ ...views, groups: omit(groups, [OWN_LIVE]) });
}

/** The camera that was in focus is so again, as soon as the user's own view has it. */
export function withOwnFocus(views: LiveViews): LiveViews {
  const { groups, ownFocus } = views;
  const focus = isLiveAside(groups) ? undefined : findFocus(groups[live]?.cameras ?? [], ownFocus);
  return focus ? { ...views, groups: withFields(groups, live, { focus }), ownFocus: undefined } : views;
}

/** In the scroll view, another camera may have taken the slot meanwhile. */
function findFocus(cameras: readonly LiveCamera[], focus: LiveViews['ownFocus']): PanelGroup['focus'] {
  const candidates = cameras.filter(({ camera }) => getListedKey(camera) === focus?.cameraKey);
  const { camera, slot } = candidates.find((shown) => shown.slot === focus?.slot) ?? candidates[0] ?? {};
  return camera && slot !== undefined ? { camera, slot, hasComeBack: true } : undefined;
}
