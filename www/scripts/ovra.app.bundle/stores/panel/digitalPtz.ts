import type {
  CreatedDigitalPtz,
  DigitalPtzPosition,
  DigitalPtzWish,
  PanelSlot,
} from '../../actions/PanelActions';
import type { SearchResult } from '../../actions/SearchActions';
import { type Camera, recorderCameraOf, withoutView } from '../../types/Camera';
import type { LiveCamera } from '../../types/LiveCamera';
import CameraStore from '../CameraStore';
import { arrangeSlot } from './arrangement';
import { withSlot } from './groupChanges';
import { asListedNow } from './listedCamera';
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
  digitalPtzPreset: shown?.digitalPtzPreset,
  digitalPtzOrigin: shown?.digitalPtzOrigin,
  digitalPtzSearch: search,
  digitalPtzSource: shown?.digitalPtzSource ?? shown?.camera,
});

/** What a panel shows without a view. */
const getOwnCamera = ({ camera, digitalPtzSource }: LiveCamera): Camera =>
  digitalPtzSource ?? withoutView(camera);

/** The group with the place at which one of its views has come to rest. */
export function withPosition(group: PanelGroup, position: DigitalPtzPosition): PanelGroup {
  const { camera } = position;
  const type = camera.getDigitalPtzType();
  // While another kind of view is on its way, the position of this one counts no longer.
  const isMeant = ({ camera: { key }, digitalPtzType = type }: LiveCamera) =>
    key === camera.key && digitalPtzType === type;
  if (!group.cameras.some(isMeant)) return group;
  const place =
    'rectangle' in position
      ? { digitalPtzRect: position.rectangle }
      : { digitalPtzPreset: position.presetId };
  const cameras = group.cameras.map((shown) => (isMeant(shown) ? { ...shown, ...place } : shown));
  return { ...group, cameras };
}

/**
 * The panels of a search with the views that it has made for itself. One that has failed is wanted all the same.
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
    if (!source?.digitalPtzType) return shown;
    const { digitalPtzType } = source;
    const camera = digitalPtz.get(source) ?? digitalPtzSource;
    return { camera, slot, digitalPtzType, digitalPtzSearch: nvr.search?.searchId, digitalPtzSource };
  });

export function wishForView(state: PanelState, wish: DigitalPtzWish): PanelState {
  const { id, slot, camera } = wish;
  const shown = findShown(state, wish);
  if (shown?.camera.key !== camera.key || !recorderCameraOf(camera)) return state;
  return arrangeSlot(state, id, slot, withWish(shown, wish));
}

/**
 * Comes only for a view that the panel still wants. While it was made, its recorder may have listed the camera under another
 * name.
 */
export function takeMadeView(state: PanelState, created: CreatedDigitalPtz): PanelState {
  const made = withMadeView(findShown(state, created), created);
  const shown = asListedNow(made, ({ server, id }) => CameraStore.getSourceCameraById(server, id));
  return changePanel(state, created, shown, true);
}

/** The panel goes on wanting it. What it shows meanwhile may be a view that has ended. */
export function refuseView(state: PanelState, panel: PanelSlot): PanelState {
  const shown = findShown(state, panel);
  const camera = shown && getOwnCamera(shown);
  return !camera || camera.key === shown.camera.key
    ? state
    : changePanel(state, panel, { ...shown, camera }, false);
}

export function giveUpView(state: PanelState, panel: PanelSlot): PanelState {
  const { id, slot } = panel;
  const shown = findShown(state, panel);
  if (!shown) return state;
  const { display } = getGroup(state, id);
  const arranged = arrangeSlot(state, id, slot, { camera: getOwnCamera(shown), slot });
  return changeGroup(arranged, id, { display: { ...display, ptz: false } });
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
