import { mapValues } from 'es-toolkit';
import { ARRANGEMENT, getLiveId } from '../../libs/video/PanelGroupTypes';
import { type CameraSourceType, CameraSourceTypes } from '../../types/CameraSourceTypes';
import type { StoredDocument } from '../../types/StoredDocument';
import type { HiddenZoom } from './hiddenPanels';
import { emptyGroup, initialGroups, type PanelGroup } from './PanelGroup';

/** All that `PanelStore` holds. The files beside this one have the rules by which it changes. */
export type PanelState = {
  /** By id. */
  groups: Readonly<Record<string, PanelGroup>>;
  /** The panel that is to be in focus again once the user's own live view is back, and its camera, too. */
  ownFocus?: { slot: number; cameraKey: string };
  hiddenZoom: HiddenZoom;
  /**
   * Who has arranged the live page, also in an earlier run: nobody yet, the application, which has put the first cameras
   * there and goes on with the free panels, or the user.
   */
  liveArrangement: 'none' | 'filled' | 'chosen';
  /** What the user had arranged, once something that passed has taken its place for good. They may want it back. */
  formerArrangement?: StoredDocument;
  /** Whether all groups stand still, whatever their speed. */
  isHeld: boolean;
  /** Whether video still counts as playing while none moves. */
  isGapBridged: boolean;
  preferredSource: CameraSourceType;
  isEditing: boolean;
  isTraversing: boolean;
  isAssociationBarShown: boolean;
};

export const initialState: PanelState = {
  groups: initialGroups,
  hiddenZoom: [],
  isHeld: false,
  isGapBridged: false,
  liveArrangement: 'none',
  preferredSource: CameraSourceTypes.nvr,
  isEditing: false,
  isTraversing: false,
  isAssociationBarShown: false,
};

export const getInitialGroup = (id: string): PanelGroup => initialGroups[id] ?? emptyGroup;

export const getGroup = ({ groups }: PanelState, id: string): PanelGroup => groups[id] ?? emptyGroup;

/** The group with the user's own live view, wherever that is. The next start brings it back. */
export const getOwnLiveId = ({ groups }: PanelState): string =>
  ARRANGEMENT in groups ? ARRANGEMENT : getLiveId(groups);

/** Every panel listens, so the groups stay the same record where the values are there already. */
export function changeGroup(state: PanelState, id: string, fields: Partial<PanelGroup>): PanelState {
  const group = getGroup(state, id);
  const isThere = Object.entries(fields).every(([name, value]) => group[name as keyof PanelGroup] === value);
  return isThere ? state : replaceGroup(state, id, { ...group, ...fields });
}

export const replaceGroup = (state: PanelState, id: string, group: PanelGroup): PanelState => ({
  ...state,
  groups: { ...state.groups, [id]: group },
});

export function changeGroups(
  state: PanelState,
  change: (group: PanelGroup, id: string) => PanelGroup,
): PanelState {
  const { groups } = state;
  const changed = mapValues(groups, change);
  const isSame = Object.entries(changed).every(([id, group]) => group === groups[id]);
  return isSame ? state : { ...state, groups: changed };
}
