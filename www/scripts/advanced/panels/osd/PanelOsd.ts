/*
 * Keeps the text bar of one panel in step with the messages on the bus. Handlers store what they
 * hear, such as a notice, camera settings, the moment of a recording or the attached item, and
 * redraw, with #say and #hold as the shared ways in for notices and items. #draw has #choose pass
 * these facts and the present mode to chooseWords, then renders the answer into the bar. While
 * that answer is a clock, #draw also runs every second, until another answer or the abort signal
 * ends it.
 */
import { html, nothing, render, type TemplateResult } from 'lit-html';
import { StatusCameraItem } from '../../../api-v2/server/statusRecords';
import { Camera } from '../../../api-v2/video/Camera';
import { ThumbnailSearchInfo } from '../../../api-v2/video/ThumbnailSearchInfo';
import { subscribe } from '../../core/bus';
import type { MessageArguments, MessageName, PanelClickHandler, PanelIndex } from '../../core/messages';
import type { PanelItem } from '../../core/records';
import { type Mode, mode, searchMode } from '../../core/types';
import { followNames } from '../../items/followNames';
import { keyOf } from '../../items/keyOf';
import { getSearchClock } from '../../state/searched';
import { state } from '../../state/state';
import type { PictureTime } from './cameraText';
import { chooseWords, type Settings } from './chooseWords';
import { emptyText } from './emptyText';
import { everySecond } from './everySecond';
import { keepClear } from './keepClear';
import { sidesOf } from './sidesOf';
import { thumbnailBar } from './thumbnailBar';
import type { Notice, Words } from './words';

export type PanelOsdConfig = { node: HTMLElement; panelIndex: PanelIndex; signal?: AbortSignal };

/** The messages that name their panel first. */
type PanelMessage = {
  /**
   * A name whose first argument is no panel index maps to never, which drops out of the union, so
   * #onMine can compare args[0] safely typed.
   */
  [Name in MessageName]: MessageArguments<Name> extends readonly [PanelIndex, ...unknown[]] ? Name : never;
}[MessageName];

/** The texts of one panel. */
export class PanelOsd {
  readonly #config: PanelOsdConfig;
  readonly #bar = document.createElement('div');
  #item: PanelItem | undefined;
  #settings: Settings | undefined;
  /** `blank` holds back the camera's text while nobody knows which moment of a recording is shown. */
  #notice: Notice | 'blank' | undefined = { content: emptyText(), place: 0, isButton: false };
  /** What the panel says in one mode as long as it is empty there, whatever others have it say. */
  #expected: (Notice & { readonly mode: Mode }) | undefined;
  /** Where the text stands: a place that is none leaves it there. */
  #sides: readonly string[] = [];
  /**
   * Holds the click listener of the present notice alone; #say aborts it before the next notice
   * gets its own.
   */
  #clicks: AbortController | undefined;
  #searchTime: Date | undefined;
  #timestamp: string | TemplateResult = '';
  #stopClock: (() => void) | undefined;

  constructor(config: PanelOsdConfig) {
    this.#config = config;
    config.node.append(this.#bar);
    this.#followTexts();
    this.#followItem();
    this.#followModes();
    // The subscriptions end by the signal themselves, but the clock takes none and would go on
    // drawing.
    config.signal?.addEventListener('abort', () => this.#endClock());
    this.#draw();
  }

  #followTexts(): void {
    this.#onMine('setTextOsd', (_panel, content, place = 0, onClick) => {
      const isRecorded = state.modes.main === mode.search;
      // With its notice withdrawn, a recording stays blank until setSearchOsd, showOsd, a video
      // loss or a change of item lifts it.
      const nothing = isRecorded ? 'blank' : undefined;
      this.#say(content ? { content, place, isButton: !!onClick } : nothing, onClick);
    });
    this.#onMine('explainEmptyPanel', (_panel, content) => {
      // Bound to the mode of this moment: #choose passes it over in another mode, and it counts
      // again on return.
      this.#expected = content ? { content, place: 0, isButton: false, mode: state.modes.main } : undefined;
      this.#draw();
    });
    this.#onMine('showOsd', (_panel, name, osd, hasNoFont) => {
      const camera = this.#camera;
      // The key ties the settings to their camera: chooseWords shows none of them once a camera
      // with another key is attached.
      if (camera && osd) this.#settings = { isOf: keyOf(camera.sourceCamera), osd, name, hasNoFont };
      // New settings are no new picture: what the panel says of the present one still holds.
      if ((camera && !osd) || this.#notice === 'blank') this.#say(undefined);
      else this.#draw();
    });
    this.#onMine('setSearchOsd', (_panel, time) => {
      this.#searchTime = time;
      if (this.#notice === 'blank') this.#say(undefined);
      else this.#draw(); // a panel without a frame says so at any time
    });
    this.#onMine('setThumbnailTimestampOsd', (_panel, text) => {
      this.#timestamp = text;
      this.#draw();
    });
    const { node, signal } = this.#config;
    subscribe(
      'updateOSDPosition',
      (camera) => this.#camera && keyOf(this.#camera) === keyOf(camera) && keepClear(node, this.#bar),
      signal,
    );
  }

  #followItem(): void {
    this.#onMine('panelAttachedItem', (_panel, item) => this.#hold(item));
    this.#onMine('panelDetachedItem', () => this.#hold(undefined));
    followNames(() => this.#draw(), this.#config.signal);
    subscribe(
      'panelItemStatusUpdate',
      (status, panel) => {
        const isMine = panel === this.#config.panelIndex && status.instance === this.#item;
        if (!isMine || !(status instanceof StatusCameraItem)) return; // a map is there without its cameras
        if (status.loss) this.#say(undefined);
        else this.#draw();
      },
      this.#config.signal,
    );
  }

  #followModes(): void {
    const { signal } = this.#config;
    const change = () => {
      // Without a time, describeCamera leaves out time and date, so a later search starts without
      // the moment of the former one.
      if (state.modes.main === mode.live) this.#searchTime = undefined;
      this.#draw();
    };
    subscribe('modeChange', change, signal);
    subscribe('searchModeChange', change, signal);
  }

  /** Hears the messages of this panel alone. */
  #onMine<Name extends PanelMessage>(name: Name, handler: (...args: MessageArguments<Name>) => void): void {
    const { panelIndex, signal } = this.#config;
    subscribe(name, (...args) => void (args[0] === panelIndex && handler(...args)), signal);
  }

  get #camera(): Camera | undefined {
    return this.#item instanceof Camera ? this.#item : undefined;
  }

  #hold(item: PanelItem | undefined): void {
    this.#item = item;
    // An item that arrives in another mode leaves the expected text in place for its own mode.
    if (item && this.#expected?.mode === state.modes.main) this.#expected = undefined;
    // Only the blank gives way here; a real notice outlasts the change of item.
    if (this.#notice === 'blank') this.#notice = undefined;
    this.#draw();
  }

  #say(notice: Notice | 'blank' | undefined, onClick?: PanelClickHandler): void {
    this.#notice = notice;
    this.#clicks?.abort();
    this.#clicks = undefined;
    if (onClick) {
      this.#clicks = new AbortController();
      const { data, handler } = onClick;
      // The controller itself serves as the options object, from which addEventListener reads
      // `signal`; aborting it removes the listener.
      this.#config.node.addEventListener('click', (event) => handler(event, data), this.#clicks);
    }
    this.#draw();
  }

  #draw(): void {
    const { content = nothing, place, look = '', isClock = false } = this.#choose();
    // An empty list counts as an answer: 'middle-center' clears the sides, while an undefined
    // result keeps the former ones.
    this.#sides = sidesOf(place) ?? this.#sides;
    const className = ['panelBar', look, ...this.#sides].filter(Boolean).join(' ');
    const { modes, searched } = state;
    const isThumbnail = modes.main === mode.search && modes.search === searchMode.thumbnail;
    const hasFrame = searched && this.#item instanceof ThumbnailSearchInfo;
    // In milliseconds: a search of five minutes gives 300000. Undefined disables the buttons of
    // the thumbnail bar.
    const span = hasFrame ? +searched.end - +searched.start : undefined;
    const below = isThumbnail ? thumbnailBar(this.#timestamp, span) : nothing;
    render(html`${content}${below}`, this.#bar);
    // keepClear compares the edge classes of both bars and measures the layout, so it runs after
    // the new classes are set and not at every tick of a clock.
    if (this.#bar.className !== className) {
      this.#bar.className = className;
      keepClear(this.#config.node, this.#bar);
    }
    // `??=` keeps a running clock, as each tick comes through here again and would otherwise add
    // another listener.
    if (isClock) this.#stopClock ??= everySecond(() => this.#draw());
    else this.#endClock();
  }

  #endClock(): void {
    this.#stopClock?.();
    this.#stopClock = undefined;
  }

  #choose(): Words {
    const { main } = state.modes;
    // Counts only while the panel is empty and in the mode it was said for, and then goes before
    // the notice.
    const expected = this.#item || this.#expected?.mode !== main ? undefined : this.#expected;
    const moment: PictureTime =
      main === mode.search
        ? { kind: 'recorded', time: this.#searchTime, clock: getSearchClock() }
        : { kind: 'live', time: new Date() };
    return chooseWords({
      mode: main,
      item: this.#item,
      notice: expected ?? this.#notice,
      settings: this.#settings,
      moment,
    });
  }
}
