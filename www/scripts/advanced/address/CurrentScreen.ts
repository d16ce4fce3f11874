import { throttle } from 'es-toolkit';
import type { AudioDevice } from '../../api-v2/video/AudioDevice';
import { Camera } from '../../api-v2/video/Camera';
import { RecorderMap } from '../../api-v2/video/RecorderMap';
import type { VideoExport } from '../../api-v2/video/VideoExport';
import { subscribe } from '../core/bus';
import { ownId } from '../core/ownId';
import type { PanelItem } from '../core/records';
import { type Mode, mode, panelItem, type Sidebar, searchMode } from '../core/types';
import { state } from '../state/state';
import type { ExportReference, ItemReference, PanelEntry, Screen } from './Screen';
import { describeView, withAwaited } from './withAwaited';

/** Milliseconds after which the address names anew where a search is: a reload, or "Back", may leave it while it plays. */
const TIME_PERIOD = 2000;

/** What the user is looking at, as far as the shared state doesn't tell. */
type HashInfo = {
  /** Missing until somebody has chosen one. */
  mode?: Mode;
  sidebar: Sidebar;
  /** That of live mode. */
  audioInput?: AudioDevice;
  videoExport?: VideoExport;
};

/** Follows what the user is looking at. */
export class CurrentScreen {
  readonly currentHashInfo: Readonly<HashInfo>;
  readonly #info: HashInfo = { sidebar: 'cameras' };

  /** @param onChange is called after each change, of which one step of the user can bring many */
  constructor(private readonly onChange: () => void) {
    this.currentHashInfo = this.#info;
    subscribe('modeChange', (mode) => this.#change({ mode }));
    subscribe('sideBarChange', (sidebar) => this.#change({ sidebar }));
    for (const name of [
      'panelLayoutChanged',
      'panelAttachedItem',
      'panelDetachedItem',
      'panelZoomed',
      'searchModeChange',
      'videoExportStartTimeSet',
      'videoExportEndTimeSet',
      'viewSet',
      'viewRemoved',
    ] as const) {
      subscribe(name, () => this.onChange());
    }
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
  }

  /** In the words of an address; nothing while nobody has chosen a mode. */
  describe(): Screen | undefined {
    const { mode, sidebar, audioInput } = this.#info;
    const { layout, zoomedPanel } = state.currentPanelItems;
    if (mode === undefined || state.modes.isStandIn) return undefined;
    if (mode === 'configuration') return { mode, sidebar };
    if (mode === 'search') return this.#describeSearch();
    return withAwaited({
      mode,
      sidebar,
      layout,
      zoomedPanel,
      items: describePanels(),
      audioInput: audioInput && referTo(audioInput),
      view: state.shownView && sidebar === 'views' ? describeView(state.shownView) : undefined,
    });
  }

  #followSearch(): void {
    subscribe(
      'searchTimeUpdated',
      throttle(() => this.onChange(), TIME_PERIOD),
    );
    subscribe('searchInputsSet', () => this.#change({ videoExport: undefined })); // that is of the search before
    subscribe('videoExportStarted', (videoExport) => this.#change({ videoExport }));
    subscribe('videoExportEnded', () => this.#change({ videoExport: undefined }));
  }

  #change(changed: Partial<HashInfo>): void {
    Object.assign(this.#info, changed);
    this.onChange();
  }

  #describeSearch(): Screen {
    const { videoExport } = this.#info;
    const { searched, modes, currentPanelItems } = state;
    const { start, end } = state.exportMarks;
    return {
      mode: 'search',
      layout: currentPanelItems.layout,
      searchMode: modes.search,
      items: describeSearched(),
      audioInputs: searched?.audioInputs.map(referTo) ?? [],
      span: searched && { start: +searched.start, end: +searched.end },
      isServerTime: searched?.clock.isOfRecorder,
      moment: state.moment?.getTime(),
      marks: start || end ? { start: start?.getTime(), end: end?.getTime() } : undefined,
      videoExport: videoExport && describeExport(videoExport),
    };
  }
}

const describePanels = (): PanelEntry[] =>
  state.currentPanelItems.items.flatMap((item, panel) => (item === -1 ? [] : describePanel(panel, item)));

/**
 * All cameras of the search, in the order of its rows, but for those that the user has moved to other panels. Those that they don't
 * look at get panels that the layout hasn't.
 */
function describeSearched(): PanelEntry[] {
  const cameras = (state.searched?.cameras ?? []).map((camera) => ({
    ...referTo(camera),
    kind: panelItem.camera,
  }));
  if (state.modes.search === searchMode.thumbnail)
    return cameras.map((camera, panel) => ({ panel, ...camera }));
  const isSame = (one: ItemReference) => (other: ItemReference) =>
    one.systemId === other.systemId && one.itemId === other.itemId;
  const shown = describePanels().filter((entry) => cameras.some(isSame(entry)));
  const inPanelOrder = [...shown];
  let panel = state.currentPanelItems.layout.length;
  return cameras.flatMap((camera) =>
    shown.some(isSame(camera)) ? (inPanelOrder.shift() ?? []) : { panel: panel++, ...camera },
  );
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
