import type { AudioDevice } from '../../../api-v2/video/AudioDevice';
import type { Camera } from '../../../api-v2/video/Camera';
import { publish, subscribe } from '../../core/bus';
import { mode, type SearchMode, searchMode } from '../../core/types';
import { isView } from '../../items/isView';
import { state } from '../../state/state';
import { isSame, sourceOf } from '../sourceOf';
import { type Choice, filterInvalidInputs, type Inputs, replaceInputs, selectedOf } from './inputs';
import { isPlayerShown, showCameras } from './panels';

const none = { items: [], areSelected: [] };

/** What is searched, and what of it the user wants to see and hear. Each kind of search has its own cameras. */
export class ChosenInputs {
  #mode: SearchMode = state.modes.search;
  readonly #cameras: Record<SearchMode, Choice<Camera>> = {
    [searchMode.timeline]: none,
    [searchMode.thumbnail]: none,
  };
  #audio: Choice<AudioDevice> = none;
  /** What was selected before one panel got the whole room. */
  #beforeZoom: readonly boolean[] | undefined;

  constructor() {
    subscribe('setSearchInputs', (cameras, audioInputs) => this.replace(cameras, audioInputs));
    subscribe('panelZoomed', (panel, isZoomed) => isPlayerShown() && this.#followZoom(panel, isZoomed));
    subscribe('panelDigitalPtzCreated', (_panel, view) => this.#exchange(view));
    subscribe('panelDigitalPtzDestroyed', (_panel, camera) => this.#exchange(camera));
  }

  /** The kind of search that they are meant for. Panels and buttons may have gone on to the other one already. */
  get mode(): SearchMode {
    return this.#mode;
  }

  /** Those of the present kind of search. */
  get cameras(): readonly Camera[] {
    return this.#cameras[this.#mode].items;
  }

  get audioInputs(): readonly AudioDevice[] {
    return this.#audio.items;
  }

  /** What the user listens to. */
  get heard(): AudioDevice | undefined {
    return selectedOf(this.#audio)[0];
  }

  /** What the web service is asked about. */
  get sources(): (Camera | AudioDevice)[] {
    return [...this.cameras, ...this.audioInputs].map(sourceOf);
  }

  replace(newCameras: readonly Camera[], newAudio: readonly AudioDevice[]): void {
    const { cameras, audioInputs } = filterInvalidInputs(newCameras, newAudio);
    const replaced: Inputs = replaceInputs(
      { cameras: this.#cameras[this.#mode], audio: this.#audio },
      cameras,
      audioInputs,
    );
    this.#cameras[this.#mode] = replaced.cameras;
    this.#audio = replaced.audio;
    this.#beforeZoom = undefined;
    this.announce();
  }

  /** Takes the one camera of a search along to the other kind, where it is the only one that is selected. */
  changeMode(changed: SearchMode): void {
    const { items } = this.#cameras[this.#mode];
    const [camera] = items;
    this.#mode = changed;
    this.#beforeZoom = undefined;
    if (camera && items.length === 1) {
      const others = this.#cameras[changed].items;
      const isKnown = others.some((other) => isSame(other, camera));
      const kept = isKnown || changed === searchMode.timeline ? others : [];
      const all = isKnown ? kept : [...kept, camera];
      this.#cameras[changed] = { items: all, areSelected: all.map((item) => isSame(item, camera)) };
    }
    this.announce();
  }

  select(areCamerasSelected: readonly boolean[], areAudioInputsSelected: readonly boolean[]): void {
    this.#selectCameras(areCamerasSelected);
    this.#audio = { ...this.#audio, areSelected: areAudioInputsSelected };
  }

  /** Forgets a system, which nobody can search any more. */
  drop(systemId: string): void {
    const isGone = ({ server }: Camera | AudioDevice) => server.id === systemId;
    for (const kind of Object.values(searchMode)) {
      if (this.#cameras[kind].items.some(isGone)) this.#cameras[kind] = none;
    }
    if (this.#audio.items.some(isGone)) this.#audio = none;
    this.#beforeZoom = undefined;
    this.announce();
  }

  announce(): void {
    publish('searchInputsSet', [...this.cameras], [...this.audioInputs]);
    this.announceSelection();
  }

  announceSelection(): void {
    const { items, areSelected } = this.#cameras[this.#mode];
    const audio = this.#audio;
    publish(
      'searchInputsSelectionsUpdated',
      [...areSelected],
      [...items],
      [...audio.areSelected],
      [...audio.items],
    );
  }

  /** Lays out the panels for the selected cameras. A panel that had the whole room keeps it alone. */
  showSelected(): void {
    const { items, areSelected } = this.#cameras.timeline;
    if (!isPlayerShown() || this.#mode !== searchMode.timeline || items.length === 0) return;
    const { zoomedPanel } = state.currentPanelItems;
    if (zoomedPanel !== undefined) {
      publish('zoomPanel', zoomedPanel);
      this.#selectCameras(areSelected);
      this.announceSelection();
    }
    showCameras(selectedOf(this.#cameras.timeline));
  }

  /** Puts the cameras themselves in the places of their digital-PTZ views, which it gives. */
  takeViews(): Camera[] {
    const { items, areSelected } = this.#cameras.timeline;
    this.#cameras.timeline = { items: items.map(({ sourceCamera }) => sourceCamera), areSelected };
    return items.filter(isView);
  }

  #selectCameras(areSelected: readonly boolean[]): void {
    this.#cameras[this.#mode] = { ...this.#cameras[this.#mode], areSelected };
  }

  #followZoom(panel: number | string, isZoomed: boolean): void {
    const { items, areSelected } = this.#cameras.timeline;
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
    const { items, areSelected } = this.#cameras[this.#mode];
    this.#cameras[this.#mode] = {
      items: items.map((camera) => (isSame(camera, shown) ? shown : camera)),
      areSelected,
    };
    publish('searchInputsSet', [...this.cameras], [...this.audioInputs]);
  }
}
