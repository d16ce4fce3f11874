import type { AudioDevice } from '../../../api-v2/video/AudioDevice';
import type { Camera } from '../../../api-v2/video/Camera';
import { publish, subscribe } from '../../core/bus';
import type { SearchedInputs } from '../../core/records';
import { mode, type SearchMode, searchMode } from '../../core/types';
import { isView } from '../../items/isView';
import { getSearched, selectedOf } from '../../state/searched';
import { state } from '../../state/state';
import { isSame, sourceOf } from '../sourceOf';
import { filterInvalidInputs, replaceInputs } from './inputs';
import { isPlayerShown, showCameras } from './panels';

const none = { items: [], areSelected: [] };

/** Keeps `state.searched`, and tells of every change of it. */
export class ChosenInputs {
  readonly #searched = state.searched;
  /** What was selected before one panel got the whole room. */
  #beforeZoom: readonly boolean[] | undefined;

  constructor() {
    this.#searched.kind = state.modes.search;
    subscribe('setSearchInputs', (cameras, audioInputs) => this.replace(cameras, audioInputs));
    subscribe('panelZoomed', (panel, isZoomed) => isPlayerShown() && this.#followZoom(panel, isZoomed));
    subscribe('panelDigitalPtzCreated', (_panel, view) => this.#exchange(view));
    subscribe('panelDigitalPtzDestroyed', (_panel, camera) => this.#exchange(camera));
  }

  get cameras(): readonly Camera[] {
    return getSearched().cameras.items;
  }

  get audioInputs(): readonly AudioDevice[] {
    return this.#searched.audio.items;
  }

  /** What the user listens to. */
  get heard(): AudioDevice | undefined {
    return selectedOf(this.#searched.audio)[0];
  }

  /** What the web service is asked about. */
  get sources(): (Camera | AudioDevice)[] {
    return [...this.cameras, ...this.audioInputs].map(sourceOf);
  }

  replace(newCameras: readonly Camera[], newAudio: readonly AudioDevice[]): void {
    const { cameras, audioInputs } = filterInvalidInputs(newCameras, newAudio);
    const replaced = replaceInputs(getSearched(), cameras, audioInputs);
    const [first] = [...cameras, ...audioInputs];
    if (first) this.#keepOnly(({ server }) => server.id === first.server.id); // also among the other kind's cameras
    this.#setCameras(replaced.cameras);
    this.#searched.audio = replaced.audio;
    this.#beforeZoom = undefined;
    this.announce();
  }

  /** Takes the one camera of a search along to the other kind, where it is the only one that is selected. */
  changeMode(changed: SearchMode): void {
    const { items } = getSearched().cameras;
    const [camera] = items;
    this.#searched.kind = changed;
    this.#beforeZoom = undefined;
    if (camera && items.length === 1) {
      const others = this.cameras;
      const isKnown = others.some((other) => isSame(other, camera));
      const kept = isKnown || changed === searchMode.timeline ? others : [];
      const all = isKnown ? kept : [...kept, camera];
      this.#setCameras({ items: all, areSelected: all.map((item) => isSame(item, camera)) });
    }
    this.announce();
  }

  select(areCamerasSelected: readonly boolean[], areAudioInputsSelected: readonly boolean[]): void {
    this.#selectCameras(areCamerasSelected);
    this.#searched.audio = { ...this.#searched.audio, areSelected: areAudioInputsSelected };
  }

  /** Forgets a system, which nobody can search any more. */
  drop(systemId: string): void {
    this.#keepOnly(({ server }) => server.id !== systemId);
    this.#beforeZoom = undefined;
    this.announce();
  }

  announce(): void {
    publish('searchInputsSet', [...this.cameras], [...this.audioInputs]);
    this.announceSelection();
  }

  announceSelection(): void {
    const { cameras, audio } = getSearched();
    publish(
      'searchInputsSelectionsUpdated',
      [...cameras.areSelected],
      [...cameras.items],
      [...audio.areSelected],
      [...audio.items],
    );
  }

  /** Lays out the panels for the selected cameras. A panel that had the whole room keeps it alone. */
  showSelected(): void {
    const { items, areSelected } = this.#searched.cameras.timeline;
    if (!isPlayerShown() || this.#searched.kind !== searchMode.timeline || items.length === 0) return;
    const { zoomedPanel } = state.currentPanelItems;
    if (zoomedPanel !== undefined) {
      publish('zoomPanel', zoomedPanel);
      this.#selectCameras(areSelected);
      this.announceSelection();
    }
    showCameras(selectedOf(this.#searched.cameras.timeline));
  }

  /** Puts the cameras themselves in the places of their digital-PTZ views, which it gives. */
  takeViews(): Camera[] {
    const { cameras } = this.#searched;
    const { items, areSelected } = cameras.timeline;
    cameras.timeline = { items: items.map(({ sourceCamera }) => sourceCamera), areSelected };
    return items.filter(isView);
  }

  #setCameras(cameras: SearchedInputs<Camera>): void {
    this.#searched.cameras[this.#searched.kind] = cameras;
  }

  #selectCameras(areSelected: readonly boolean[]): void {
    this.#setCameras({ ...getSearched().cameras, areSelected });
  }

  /** One search is of one system, so either all inputs of a kind are kept or none. */
  #keepOnly(isKept: (input: Camera | AudioDevice) => boolean): void {
    const { cameras, audio } = this.#searched;
    for (const kind of Object.values(searchMode)) {
      if (!cameras[kind].items.every(isKept)) cameras[kind] = none;
    }
    if (!audio.items.every(isKept)) this.#searched.audio = none;
  }

  #followZoom(panel: number | string, isZoomed: boolean): void {
    const { items, areSelected } = this.#searched.cameras.timeline;
    if (isZoomed) {
      const shown = state.currentPanelItems.items[Number(panel)];
      this.#beforeZoom = areSelected;
      this.#selectCameras(items.map((camera) => shown === camera));
    } else if (this.#beforeZoom) {
      this.#selectCameras(this.#beforeZoom);
      this.#beforeZoom = undefined;
    }
    this.announceSelection();
  }

  /** A panel shows a camera through a digital-PTZ view now, or no longer. */
  #exchange(shown: Camera): void {
    if (state.modes.main !== mode.search) return;
    const { items, areSelected } = getSearched().cameras;
    this.#setCameras({ items: items.map((camera) => (isSame(camera, shown) ? shown : camera)), areSelected });
    publish('searchInputsSet', [...this.cameras], [...this.audioInputs]);
  }
}
