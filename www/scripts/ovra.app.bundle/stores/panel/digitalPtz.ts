import type {
  CreatedDigitalPtz,
  DigitalPtzPosition,
  DigitalPtzWish,
  PanelSlot,
} from '../../actions/PanelActions';
import type { SearchResult } from '../../actions/SearchActions';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { type Camera, recorderCameraOf, toCamera } from '../../types/Camera';
import type { LiveCamera } from '../../types/LiveCamera';
import { arrangeSlot } from './arrangement';
import { withSlot } from './groupChanges';
import type { PanelGroup } from './PanelGroup';
import { changeGroup, changeGroups, getGroup, type PanelState } from './PanelState';

/*
 * A panel says which digital-PTZ view it wants, and goes on with what it shows until its recorder has made that.
 * `DigitalPtzManager` sees to the views themselves.
 */

/** The panel that from now on wants another view. */
export const withWish = (
  { roi, digitalPtzSource }: LiveCamera,
  { camera, slot, type, search }: DigitalPtzWish,
): LiveCamera => ({
  camera,
  slot,
  roi,
  digitalPtzType: type,
  digitalPtzSearch: search,
  digitalPtzSource,
});

/** The panel with the view that was made for it. */
export const withMadeView = (
  shown: LiveCamera | undefined,
  { camera, slot, search, rectangle }: CreatedDigitalPtz,
): LiveCamera => ({
  camera,
  slot,
  digitalPtzType: camera.getDigitalPtzType(),
  digitalPtzRect: rectangle,
  digitalPtzOrigin: shown?.digitalPtzOrigin,
  digitalPtzSearch: search,
  digitalPtzSource: shown?.digitalPtzSource ?? shown?.camera,
});

/**
 * The panel whose view isn't made. One that was there before, or is stored, comes back with a later log-in. One that the
 * user has just asked for would only be a surprise then.
 */
export function withoutRefusedView(shown: LiveCamera, isStored: boolean): LiveCamera {
  const { slot, roi, digitalPtzRect, digitalPtzOrigin, digitalPtzSource } = shown;
  const source = recorderCameraOf(shown.camera);
  const isView = source !== undefined && source !== source.sourceCamera;
  const camera = isView ? (digitalPtzSource ?? toCamera(source.sourceCamera)) : shown.camera;
  const isKept = isStored || digitalPtzRect !== undefined || digitalPtzOrigin !== undefined;
  return isKept ? { ...shown, camera } : { camera, slot, roi };
}

/** The group with the place at which one of its views has come to rest. */
export function withPosition(group: PanelGroup, { camera, rectangle }: DigitalPtzPosition): PanelGroup {
  const type = camera.getDigitalPtzType();
  // While another kind of view is on its way, the position of this one counts no longer.
  const isMeant = ({ camera: { key }, digitalPtzType = type }: LiveCamera) =>
    key === camera.key && digitalPtzType === type;
  if (!group.cameras.some(isMeant)) return group;
  const cameras = group.cameras.map((shown) =>
    isMeant(shown) ? { ...shown, digitalPtzRect: rectangle } : shown,
  );
  return { ...group, cameras };
}

/**
 * The panels of a search with the views that it has made for itself.
 *
 * @param searched what is searched, by slot
 */
export const withViewsOfSearch = (
  cameras: readonly LiveCamera[],
  searched: readonly Camera[],
  { digitalPtz, nvr }: SearchResult,
): LiveCamera[] =>
  cameras.map((shown) => {
    const { slot, camera: digitalPtzSource } = shown;
    const source = searched[slot] && recorderCameraOf(searched[slot]);
    const camera = source && digitalPtz.get(source);
    if (!camera) return shown;
    const digitalPtzType = camera.getDigitalPtzType();
    return { camera, slot, digitalPtzType, digitalPtzSearch: nvr.search?.searchId, digitalPtzSource };
  });

export function wishForView(state: PanelState, wish: DigitalPtzWish): PanelState {
  const { id, slot, camera } = wish;
  const shown = findShown(state, wish);
  if (shown?.camera.key !== camera.key || !recorderCameraOf(camera)) return state;
  return arrangeSlot(state, id, slot, withWish(shown, wish));
}

/** Comes only for a view that the panel still wants. */
export const takeMadeView = (state: PanelState, created: CreatedDigitalPtz): PanelState =>
  changePanel(state, created, withMadeView(findShown(state, created), created), true);

/** In the editor all views are stored. */
export function refuseView(state: PanelState, panel: PanelSlot): PanelState {
  const shown = findShown(state, panel);
  if (!shown || !recorderCameraOf(shown.camera)) return state;
  return changePanel(state, panel, withoutRefusedView(shown, panel.id === PanelGroupTypes.editView), false);
}

export function giveUpView(state: PanelState, panel: PanelSlot & { camera: Camera }): PanelState {
  const { id, slot, camera } = panel;
  const source = findShown(state, panel)?.digitalPtzSource;
  const shown = { camera: source?.key === camera.key ? source : camera, slot };
  const { display } = getGroup(state, id);
  return changeGroup(arrangeSlot(state, id, slot, shown), id, { display: { ...display, ptz: false } });
}

export const moveView = (state: PanelState, position: DigitalPtzPosition): PanelState =>
  changeGroups(state, (group) => withPosition(group, position));

const findShown = (state: PanelState, { id, slot }: PanelSlot) =>
  getGroup(state, id).cameras.find((shown) => shown.slot === slot);

/** @param ptz whether there is something to steer now, if the panel is in focus */
function changePanel(
  state: PanelState,
  { id, slot }: PanelSlot,
  shown: LiveCamera,
  ptz: boolean,
): PanelState {
  const group = withSlot(getGroup(state, id), slot, shown);
  const display = group.focus?.slot === slot ? { ...group.display, ptz } : group.display;
  return changeGroup(state, id, { ...group, display });
}
