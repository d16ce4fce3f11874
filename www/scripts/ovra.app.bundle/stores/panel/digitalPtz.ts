import { DigitalPtzView } from '../../../api-v2/video/DigitalPtzView';
import type { CreatedDigitalPtz, DigitalPtzWish, PanelSlot } from '../../actions/PanelActions';
import type { SearchResult } from '../../actions/SearchActions';
import { type Camera, recorderCameraOf, withoutView } from '../../types/Camera';
import type { LiveCamera } from '../../types/LiveCamera';
import CameraStore from '../CameraStore';
import { changeSlot } from './arrangement';
import { withSlot } from './groupChanges';
import { asListedNow } from './listedCamera';
import { changeGroup, changeGroups, getGroup, type PanelState } from './PanelState';

/*
 * A panel says which digital-PTZ view it wants, and goes on with what it shows until its recorder has made that.
 * `DigitalPtzManager` sees to the views themselves.
 */

/** The panel that from now on wants another view. */
export const withWish = (
  { roi, chosenRoi, digitalPtzSource }: LiveCamera,
  { camera, slot, type, search }: DigitalPtzWish,
): LiveCamera => ({
  camera,
  slot,
  roi,
  chosenRoi,
  digitalPtzView: new DigitalPtzView(type),
  digitalPtzSearch: search,
  digitalPtzSource,
});

/** The panel with the view that was made for it. */
export const withMadeView = (
  shown: LiveCamera | undefined,
  { camera, slot, search }: CreatedDigitalPtz,
): LiveCamera => ({
  camera,
  slot,
  digitalPtzView: recorderCameraOf(camera)?.digitalPtzView,
  digitalPtzSearch: search,
  digitalPtzSource: shown?.digitalPtzSource ?? shown?.camera,
});

/** What a panel shows without a view. */
const getOwnCamera = ({ camera, digitalPtzSource }: LiveCamera): Camera =>
  digitalPtzSource ?? withoutView(camera);

/**
 * The panels of a search with the views that it has made for itself. One that has failed is wanted all the same, and so is what the
 * user has chosen while the search was on its way.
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
    const digitalPtzSearch = nvr.search?.searchId;
    if (shown.digitalPtzView) return { ...shown, digitalPtzSearch };
    const source = searched[slot] && recorderCameraOf(searched[slot]);
    if (!source?.digitalPtzView) return shown;
    const { kind, start } = source.digitalPtzView;
    const camera = digitalPtz.get(source) ?? digitalPtzSource;
    const made = recorderCameraOf(camera)?.digitalPtzView;
    const digitalPtzView = made ?? new DigitalPtzView(kind, start);
    return { camera, slot, digitalPtzView, digitalPtzSearch, digitalPtzSource };
  });

export function wishForView(state: PanelState, wish: DigitalPtzWish): PanelState {
  const { id, slot, camera } = wish;
  const shown = findShown(state, wish);
  if (shown?.camera.key !== camera.key || !recorderCameraOf(camera)) return state;
  return changeSlot(state, id, slot, withWish(shown, wish));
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
  const arranged = changeSlot(state, id, slot, { camera: getOwnCamera(shown), slot });
  return changeGroup(arranged, id, { display: { ...display, ptz: false } });
}

/** Its panels have the record already. The groups are new ones, since what is stored of them has changed. */
export const notePlace = (state: PanelState, view: DigitalPtzView): PanelState =>
  changeGroups(state, (group) =>
    group.cameras.some((shown) => shown.digitalPtzView === view) ? { ...group } : group,
  );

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
