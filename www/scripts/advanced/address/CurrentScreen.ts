import type { AudioDevice } from '../../api-v2/video/AudioDevice';
import { Camera } from '../../api-v2/video/Camera';
import type { Layout } from '../../api-v2/video/Layout';
import { RecorderMap } from '../../api-v2/video/RecorderMap';
import type { VideoExport } from '../../api-v2/video/VideoExport';
import type { View } from '../../api-v2/video/View';
import { subscribe } from '../core/bus';
import { ownId } from '../core/ownId';
import type { PanelItem } from '../core/records';
import { type Mode, mode, panelItem, type SearchMode, type Sidebar, searchMode } from '../core/types';
import { state } from '../state/state';
import type { ExportReference, ItemReference, PanelEntry, Screen } from './Screen';
import { describeView, withAwaited } from './withAwaited';

/** What the bus has told so far of what the user is looking at. */
type HashInfo = {
  /** Missing until somebody has chosen one. */
  mode?: Mode;
  sidebar: Sidebar;
  layout?: Layout;
  panels: Map<number, PanelItem>;
  zoomedPanel?: number;
  audioInput?: AudioDevice;
  view?: View;
  searchMode: SearchMode;
  videoExport?: VideoExport;
};

/** Follows what the user is looking at. */
export class CurrentScreen {
  readonly currentHashInfo: Readonly<HashInfo>;
  readonly #info: HashInfo = {
    sidebar: 'cameras',
    panels: new Map(),
    searchMode: searchMode.timeline,
  };

  /** @param onChange is called after each change, of which one step of the user can bring many */
  constructor(private readonly onChange: () => void) {
    this.currentHashInfo = this.#info;
    subscribe('modeChange', (mode) => this.#change({ mode }));
    subscribe('sideBarChange', (sidebar) => this.#change({ sidebar }));
    this.#followPanels();
    this.#followSearch();
    subscribe('attachAudioInput', (audioInput) => {
      if (this.#info.mode === mode.live) this.#change({ audioInput });
    });
    subscribe('detachAudioInput', () => {
      if (this.#info.mode === mode.live) this.#change({ audioInput: undefined });
    });
    subscribe('serverLoggedOut', ({ server }) => {
      if (this.#info.audioInput?.server.id === server.id) this.#change({ audioInput: undefined });
    });
    subscribe('viewSet', (view) => this.#change({ view }));
    subscribe('viewRemoved', () => this.#change({ view: undefined }));
  }

  /** In the words of an address; nothing while nobody has chosen a mode. */
  describe(): Screen | undefined {
    const { mode, sidebar, layout, zoomedPanel, audioInput, view } = this.#info;
    if (mode === undefined || state.modes.isStandIn) return undefined;
    if (mode === 'configuration') return { mode, sidebar };
    if (mode === 'search') return this.#describeSearch();
    return withAwaited({
      mode,
      sidebar,
      layout,
      zoomedPanel,
      items: this.#describePanels(),
      audioInput: audioInput && referTo(audioInput),
      view: view && sidebar === 'views' ? describeView(view) : undefined,
    });
  }

  #followPanels(): void {
    const { panels } = this.#info;
    subscribe('panelLayoutChanged', (layout) => this.#change({ layout }));
    subscribe('panelAttachedItem', (panel, item) => {
      if (typeof panel !== 'number') return; // one of an administration page
      panels.set(panel, item);
      this.onChange();
    });
    subscribe('panelDetachedItem', (panel) => {
      if (typeof panel === 'number' && panels.delete(panel)) this.onChange();
    });
    subscribe('panelZoomed', (panel, isZoomed) => {
      this.#change({ zoomedPanel: isZoomed && typeof panel === 'number' ? panel : undefined });
    });
  }

  #followSearch(): void {
    subscribe('searchModeChange', (searchMode) => this.#change({ searchMode }));
    subscribe('searchInputsSet', () => this.#change({ videoExport: undefined })); // that is of the search before
    subscribe('videoExportStarted', (videoExport) => this.#change({ videoExport }));
    subscribe('videoExportEnded', () => this.#change({ videoExport: undefined }));
  }

  #change(changed: Partial<HashInfo>): void {
    Object.assign(this.#info, changed);
    this.onChange();
  }

  #describePanels(): PanelEntry[] {
    const { panels, layout } = this.#info;
    return [...panels]
      .filter(([panel]) => !layout || panel < layout.length)
      .sort(([one], [other]) => one - other)
      .flatMap(([panel, item]) => describePanel(panel, item));
  }

  #describeSearch(): Screen {
    const { layout, searchMode, videoExport } = this.#info;
    const { searched } = state;
    const toInstant = (time: Date) => Number(searched?.clock.instantOf(time));
    return {
      mode: 'search',
      layout,
      searchMode,
      items: this.#describeSearched(),
      audioInputs: searched?.audioInputs.map(referTo) ?? [],
      span: searched && { start: toInstant(searched.start), end: toInstant(searched.end) },
      videoExport: videoExport && describeExport(videoExport),
    };
  }

  /**
   * All cameras of the search, in the order of its rows, but for those that the user has moved to other panels. Those that they
   * don't look at get panels that the layout hasn't.
   */
  #describeSearched(): PanelEntry[] {
    const { searchMode, layout } = this.#info;
    const cameras = (state.searched?.cameras ?? []).map((camera) => ({
      ...referTo(camera),
      kind: panelItem.camera,
    }));
    if (searchMode === 'thumbnail') return cameras.map((camera, panel) => ({ panel, ...camera }));
    const isSame = (one: ItemReference) => (other: ItemReference) =>
      one.systemId === other.systemId && one.itemId === other.itemId;
    const shown = this.#describePanels().filter((entry) => cameras.some(isSame(entry)));
    const inPanelOrder = [...shown];
    let panel = layout?.length ?? 0;
    return cameras.flatMap((camera) =>
      shown.some(isSame(camera)) ? (inPanelOrder.shift() ?? []) : { panel: panel++, ...camera },
    );
  }
}

const referTo = ({ server, id }: Camera | AudioDevice): ItemReference => ({
  systemId: server.id,
  itemId: id,
});

function describePanel(panel: number, item: PanelItem): PanelEntry[] {
  if (item instanceof Camera) return [{ panel, ...referTo(item.sourceCamera), kind: panelItem.camera }];
  if (!(item instanceof RecorderMap) || !item.server) return [];
  return [{ panel, systemId: item.server.id, itemId: ownId(item.id), kind: panelItem.map }];
}

function describeExport({ cameras, start, end, format }: VideoExport): ExportReference | undefined {
  const [first] = cameras;
  if (!first) return undefined;
  const cameraIds = cameras.map(({ id }) => id);
  return { systemId: first.server.id, cameraIds, start: start?.getTime(), end: end?.getTime(), format };
}
