/*
 * Turns requests about one panel group into the next `PanelState`, without altering the state
 * passed in. Where nothing needs to change, several of these steps return that same state instead
 * of a copy. Adding a slot to a selection or taking one away runs through `changeSelected`, which
 * looks the selection up with `findSelection` and writes it back with `setSelection`.
 * `endChoiceOfSlot` also reads `ApplicationStore`, so its result depends on more than its
 * arguments.
 */
import type {
  PanelDisplayChange,
  PanelFocus,
  PanelSelectionChange,
  PanelSelectionId,
  PanelSelectionSlot,
  PanelSlot,
} from '../../actions/PanelActions';
import { type PageType, PageTypes } from '../../libs/PageTypes';
import { isLiveAside, PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { isScrollViewName } from '../../libs/video/PanelGroupUtils';
import ApplicationStore from '../ApplicationStore';
import type { PanelSelection } from './PanelGroup';
import { changeGroup, changeGroups, getGroup, type PanelState } from './PanelState';

/* Which panels the user has chosen, for what, and what lies over them. That changes nothing in what the panels show. */

export function setDisplay(state: PanelState, { id, display }: PanelDisplayChange): PanelState {
  const { ptz, osd } = getGroup(state, id).display;
  return display.ptz === ptz && display.osd === osd ? state : changeGroup(state, id, { display });
}

/** In the editor a tap on a panel chooses its camera. */
export function setFocusCamera(state: PanelState, { groupId, camera, slot = 0 }: PanelFocus): PanelState {
  if (groupId === PanelGroupTypes.editView) return state;
  // Without a camera the focus is cleared, and a `slot` given along with that has no effect.
  const changed = changeGroup(state, groupId, { focus: camera ? { camera, slot } : undefined });
  // A new or cleared focus of the live group drops `ownFocus`, unless live is aside at that
  // moment. The groups are read as they were before this change.
  const isOwn = groupId === PanelGroupTypes.live && !isLiveAside(state.groups);
  return isOwn ? { ...changed, ownFocus: undefined } : changed;
}

export function selectSlot(state: PanelState, { id, slot }: PanelSlot): PanelState {
  const { layout } = getGroup(state, id);
  // Outside the scroll view the slot is capped at the last panel: slot 5 in a layout of length 4
  // selects 3. In the scroll view the cap is the slot itself, so the number stays.
  const last = isScrollViewName(layout.name) ? slot : layout.length - 1;
  return changeGroup(state, id, { selectedSlot: Math.min(slot, last) });
}

/** On them a camera is picked for the chosen panel. */
const PICKERS: readonly PageType[] = [PageTypes.cameras, PageTypes.editViewCameraSelect];

/** A panel is chosen no longer once its menu is closed and no way back leads to the picker. */
export function endChoiceOfSlot(state: PanelState): PanelState {
  const { isContextMenuShown, pageHistory } = ApplicationStore.getState();
  if (isContextMenuShown || pageHistory.some((page) => PICKERS.includes(page))) return state;
  return changeGroups(state, (group) =>
    group.selectedSlot === undefined ? group : { ...group, selectedSlot: undefined },
  );
}

/**
 * Replaces the selection with this id in its place, or appends it as a new one. The whole
 * selection is overwritten: leaving out `slots` or `audio` empties that part.
 */
export function setSelection(
  state: PanelState,
  { id, selectionId, slots = [], audio = [] }: PanelSelectionChange,
): PanelState {
  const { selections } = getGroup(state, id);
  const selection = { id: selectionId, slots, audio };
  const isKnown = selections.some((known) => known.id === selectionId);
  return changeGroup(state, id, {
    selections: isKnown
      ? selections.map((known) => (known.id === selectionId ? selection : known))
      : [...selections, selection],
  });
}

export function removeSelection(state: PanelState, { id, selectionId }: PanelSelectionId): PanelState {
  const { selections } = getGroup(state, id);
  const others = selections.filter((selection) => selection.id !== selectionId);
  // An unknown id filters nothing out, so equal lengths mean that the state can stay as it is.
  return others.length === selections.length ? state : changeGroup(state, id, { selections: others });
}

export const addToSelection = (state: PanelState, panel: PanelSelectionSlot): PanelState =>
  changeSelected(state, panel, (slots) => (slots.includes(panel.slot) ? slots : [...slots, panel.slot]));

export const takeFromSelection = (state: PanelState, panel: PanelSelectionSlot): PanelState =>
  changeSelected(state, panel, (slots) => slots.filter((selected) => selected !== panel.slot));

/**
 * An unknown selection leaves the state alone, so adding a slot doesn't create one.
 */
function changeSelected(
  state: PanelState,
  { id, selectionId }: PanelSelectionId,
  change: (slots: readonly number[]) => readonly number[],
): PanelState {
  const selection = findSelection(state, id, selectionId);
  if (!selection) return state;
  // Spreading the found selection carries its `audio` along, which `setSelection` would otherwise
  // reset to an empty list.
  return setSelection(state, { ...selection, id, selectionId, slots: change(selection.slots) });
}

export const findSelection = (
  state: PanelState,
  id: string,
  selectionId: string,
): PanelSelection | undefined =>
  getGroup(state, id).selections.find((selection) => selection.id === selectionId);
