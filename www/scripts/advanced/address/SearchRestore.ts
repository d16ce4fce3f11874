import { videoExportFormatTypes } from '../../api-v2/head/mediaTypes';
import type { ItemId } from '../../api-v2/ItemId';
import type { AudioDevice } from '../../api-v2/video/AudioDevice';
import type { Camera } from '../../api-v2/video/Camera';
import { publish, subscribe } from '../core/bus';
import { maximumInputsAllowed } from '../core/limits';
import { OwnWork } from '../core/OwnWork';
import type { SystemRecord } from '../core/records';
import { _ } from '../core/texts';
import { mode, playState } from '../core/types';
import { PanelNotices } from '../items/wish/PanelNotices';
import { showAlert } from '../kit/modal/showAlert';
import { getSystem } from '../state/queries';
import { isModeAllowed, may } from '../state/rights';
import { state } from '../state/state';
import { progressOf } from '../systems/connectSystem';
import { listsOf } from '../systems/systemLists';
import type { Restore } from './Restore';
import type { ExportReference, ItemReference, Screen, SearchScreen, Span } from './Screen';

/**
 * `waiting`: for the search page, the system or its cameras. `searching`: for what the system has recorded. `listening`: the
 * search is there, and its microphones are still to be listed. `joining`: for the search that has them, too. `done`: the rest is up to
 * the user.
 */
type Step = 'waiting' | 'searching' | 'listening' | 'joining' | 'done';

/** What was searched last. The microphones are missing from it while they are still to be listed. */
type Asked = { readonly inputs: ReadonlySet<Camera | AudioDevice>; readonly isSoundAwaited: boolean };

/** Searches once more what an address has searched. One search is always of one system. */
export class SearchRestore implements Restore {
  readonly mode = mode.search;
  readonly #screen: SearchScreen;
  #step: Step = 'waiting';
  #isPageReady = false;
  #isGranted = false;
  /** That of the address, until the user looks at another one. */
  #span: (Span & { isServerTime?: boolean }) | undefined;
  #asked: Asked = { inputs: new Set(), isSoundAwaited: false };
  readonly #notices = new PanelNotices();
  readonly #own = new OwnWork();
  readonly #ending = new AbortController();

  constructor(screen: SearchScreen) {
    this.#screen = screen;
    const { span, isServerTime } = screen;
    this.#span = span && { ...span, isServerTime };
  }

  /** It may be listed later than others. */
  get #system(): SystemRecord | undefined {
    return this.#inputs.flatMap(({ systemId }) => getSystem(systemId) ?? [])[0];
  }

  /** Whoever may replay what they see live may be no searcher otherwise. Only the system knows whether it lets them. */
  get isGranted(): boolean {
    return this.#isGranted;
  }

  get awaited(): (SystemRecord | undefined)[] {
    return this.#step === 'waiting' ? [this.#system] : [];
  }

  get isWaiting(): boolean {
    return this.awaited.some((system) => system && progressOf(system) !== 'loaded');
  }

  get #inputs(): readonly ItemReference[] {
    return [...this.#screen.items, ...this.#screen.audioInputs];
  }

  start(): void {
    const { layout, searchMode, moment } = this.#screen;
    const { signal } = this.#ending;
    subscribe('searchModeChanged', () => this.#onPageReady(), signal);
    subscribe(
      'retrieveSearchMetadata',
      this.#own.byOthers((_system, cameras, audioInputs, start, end, isServerTime) => {
        const { inputs, isSoundAwaited } = this.#asked;
        // Whoever zooms the timeline still waits for the microphones.
        if (isSoundAwaited && holdsJust(inputs, [...cameras, ...audioInputs]))
          this.#span = { start: +start, end: +end, isServerTime };
        else this.end();
      }),
      signal,
    );
    subscribe('searchMetadataRetrieved', () => this.#onFound(), signal);
    subscribe(
      'searchRefused',
      () => {
        this.#isGranted = false;
        this.end();
      },
      signal,
    );
    state.moment = moment === undefined ? undefined : new Date(moment);
    this.#own.do(() => {
      publish('changePlayState', playState.pause);
      publish('searchModeChange', searchMode);
      if (layout) publish('changePanelLayout', layout);
    });
    if (this.#inputs.length === 0) this.end();
  }

  review(changed?: SystemRecord): void {
    const system = this.#system;
    if (changed && changed !== system) return;
    if (this.#step === 'done') return;
    if (this.#asked.isSoundAwaited && system) this.#addMicrophones(system);
    if (this.#step !== 'waiting') return;
    if (!system || progressOf(system) !== 'loaded') {
      for (const { panel } of this.#screen.items) this.#notices.showProgress(panel, system);
      return;
    }
    this.#isGranted = this.#screen.isQuickReplay === true && may('replay', system.server);
    if (this.#isPageReady && (this.#isGranted || isModeAllowed(this.mode))) {
      this.#own.do(() => this.#search(system));
    }
  }

  complete(shown: Screen): Screen {
    if (shown.mode !== 'search' || this.#step === 'done') return shown;
    if (this.#step === 'listening' || this.#step === 'joining')
      return { ...shown, audioInputs: this.#screen.audioInputs };
    return { ...this.#screen, searchMode: shown.searchMode }; // the user may have changed to the other kind
  }

  end(): void {
    this.#step = 'done';
    this.#ending.abort();
    this.#notices.clear();
  }

  /** Entering the search lays out the panels, which must be over before anything is put into them. */
  #onPageReady(): void {
    this.#isPageReady = true;
    this.review();
  }

  #search(system: SystemRecord): void {
    const { items, isQuickReplay } = this.#screen;
    const { cameras, microphones, isSoundAwaited } = this.#findInputs(system);
    const areCamerasAwaited = cameras.length < items.length && listsOf(system).cameras.isDoubted();
    if (areCamerasAwaited || (isSoundAwaited && cameras.length === 0)) {
      publish('updatePlayStateDisplay', _('Loading…'));
      return;
    }
    if (cameras.length + microphones.length === 0) {
      for (const { panel } of items) this.#notices.showMissing(panel, system);
      return; // a log-in may bring them
    }
    this.#notices.clear();
    if (!this.#span) return;
    const isSeen = this.#step === 'listening';
    const isPlayed = isSeen ? state.playState === playState.play : isQuickReplay;
    this.#step = isSeen ? 'joining' : 'searching';
    const searched = cameras.filter(({ disabled }) => !disabled); // the search leaves out the others
    this.#asked = { inputs: new Set([...searched, ...microphones]), isSoundAwaited };
    const { length } = this.#inputs;
    const isComplete = cameras.length + microphones.length === length && length <= maximumInputsAllowed;
    if (!isComplete && !isSoundAwaited) tellOfGaps();
    const { isServerTime = false } = this.#span;
    const [start, end] = [new Date(this.#span.start), new Date(this.#span.end)];
    publish('retrieveSearchMetadata', system.server, cameras, microphones, start, end, isServerTime, true);
    // Whatever fails until then, a replay is opened to be watched.
    if (isPlayed) publish('playStateChange', playState.play);
  }

  #findInputs(system: SystemRecord) {
    const { items, audioInputs } = this.#screen;
    const cameras = findAll(system, items, system.cameras);
    const microphones = findAll(system, audioInputs, system.audio);
    const isSoundAwaited = microphones.length < audioInputs.length && !isSettled(listsOf(system).audio);
    return { cameras, microphones, isSoundAwaited };
  }

  /** Searches once more, with sound. Whoever sees the search already goes on where they are by now. */
  #addMicrophones(system: SystemRecord): void {
    const { microphones, isSoundAwaited } = this.#findInputs(system);
    if (isSoundAwaited) return;
    if (this.#step === 'listening' && microphones.length === 0) {
      this.end();
      tellOfGaps();
      if (this.#screen.videoExport) this.#openExport(this.#screen.videoExport);
      return;
    }
    this.#own.do(() => this.#search(system));
  }

  #onFound(): void {
    if (this.#step !== 'searching' && this.#step !== 'joining') return;
    const isSeen = this.#step === 'joining';
    const { isSoundAwaited } = this.#asked;
    if (isSoundAwaited) this.#step = 'listening';
    else this.end();
    // Whoever else hears of the search has yet to take it.
    queueMicrotask(() => {
      const { marks, videoExport } = this.#screen;
      if (!isSeen) {
        this.#select();
        if (marks?.start) publish('setVideoExportStartTime', new Date(marks.start));
        if (marks?.end) publish('setVideoExportEndTime', new Date(marks.end));
      }
      if (videoExport && !isSoundAwaited) this.#openExport(videoExport); // another search would close it
    });
  }

  /** Leaves to see what the user has looked at. */
  #select(): void {
    const { items, layout } = this.#screen;
    const { cameras = [], audioInputs = [] } = state.searched ?? {};
    const hidden = items.filter(({ panel }) => layout && panel >= layout.length);
    const areSelected = cameras.map(({ id }) => !hidden.some(({ itemId }) => `${itemId}` === `${id}`));
    if (hidden.length === 0) return;
    const areHeard = audioInputs.map((input) => state.selected.has(input));
    publish('updateSearchInputsSelections', areSelected, areHeard);
  }

  /** Opens the dialog as it was. Only the user starts an export. */
  #openExport({ start, end, format }: ExportReference): void {
    const { searched } = state;
    // All of a search is exported without marks, and up to a whole second.
    const isAll = searched && Number(start) <= +searched.start && Number(end) >= +searched.end;
    publish('setVideoExportStartTime', isAll || start === undefined ? null : new Date(start));
    publish('setVideoExportEndTime', isAll || end === undefined ? null : new Date(end - 1)); // the last time that it holds
    publish('showVideoExportDialog', format && isOffered(format) ? format : undefined);
  }
}

/** The export dialog offers all formats of the web service but the raw one. */
const isOffered = (format: string): boolean =>
  format !== videoExportFormatTypes.ps && state.exportFormats.includes(format);

const holdsJust = <Item>(set: ReadonlySet<Item>, items: readonly Item[]): boolean =>
  items.length === set.size && items.every((item) => set.has(item));

/** Whether a list is as it stays. Nobody else may have asked for it: sound can't be played everywhere. */
function isSettled(list: ReturnType<typeof listsOf>['audio']): boolean {
  if (list.state === 'notAsked') void list.ask();
  return list.state === 'known' || list.state === 'missed';
}

const tellOfGaps = () => showAlert(_('Some sources were left out of this search.'));

function findAll<Item extends { id: ItemId }>(
  { server }: SystemRecord,
  references: readonly ItemReference[],
  items: readonly Item[],
): Item[] {
  const own = references.filter(({ systemId }) => systemId === server.id);
  return own.flatMap(({ itemId }) => items.find(({ id }) => `${id}` === `${itemId}`) ?? []);
}
