import type { Camera } from '../../api-v2/video/Camera';
import type { Metadata } from '../../api-v2/video/Metadata';
import { subscribe } from '../core/bus';
import type { PanelIndex } from '../core/messages';
import { playState } from '../core/types';
import { loadPersistently } from '../kit/loadLate';
import type { Size } from './letterbox';

export type PanelMetadataConfig = {
  readonly index: PanelIndex;
  readonly item: Camera;
  /** From now on the panel shows nothing that is played. */
  readonly onStart: () => void;
  readonly showStill: (picture: ImageBitmap) => void;
  /** `late`: it is still on its way. `empty`: there is none. `broken`: it can't be had at the moment. */
  readonly explain: (trouble: 'late' | 'empty' | 'broken') => void;
};

/** A recorded frame that the panel is to show. */
export type Still = { readonly metadata: Metadata; readonly time: Date };

/** What the user looks for, and what they see. */
export type Stills = {
  /** That of the panel. */
  size: Size;
  /** What stands in the panel. */
  shown?: Still | undefined;
  /** What has yet to be asked for. */
  next?: Still | undefined;
  /** Whether anything was recorded at the newest time. */
  hasRecording: boolean;
};

/**
 * `away`: the panel shows what is played. `here`: it shows the frames of the times that the user looks at, and nothing else.
 * `leaving`: the last of them stays until the search that begins at its time brings a frame.
 */
type Stage = 'away' | 'here' | 'leaving';

/**
 * Shows the recorded frame at the time to which the user moves the pointer of a search, for one video item. One request is
 * under way at most, and after it only the newest time counts.
 */
export class PanelMetadataManager {
  readonly #config: PanelMetadataConfig;
  readonly #life = new AbortController();
  readonly #stills: Stills = { size: { width: 0, height: 0 }, hasRecording: false };
  #stage: Stage = 'away';
  #work: AbortController | undefined;

  constructor(config: PanelMetadataConfig) {
    this.#config = config;
    const { index } = config;
    const { signal } = this.#life;
    subscribe(
      'displayMetadataFrame',
      (panel, metadata, time) => panel === index && this.#ask({ metadata, time }),
      signal,
    );
    subscribe('displayNoVideo', (panel) => panel === index && this.isHere && this.#showNothing(), signal);
    // By now, the search controller has said which panels have a frame of that time.
    subscribe('updateSearchFramesForTime', () => this.#start(), signal);
    for (const name of ['modeChange', 'searchModeChange', 'searchDestroyed'] as const) {
      subscribe(name, () => this.#leave('away'), signal);
    }
    subscribe('searchCreated', () => this.#leave(this.isCurrent ? 'leaving' : 'away'), signal);
    subscribe(
      'playStateChange',
      (changed) => changed === playState.play && this.#stage === 'here' && this.#leave('away'),
      signal,
    );
  }

  /** Whether the panel must show nothing that is played. */
  get isHere(): boolean {
    return this.#stage === 'here';
  }

  get hasStill(): boolean {
    return this.#stills.shown !== undefined;
  }

  /** Whether the panel shows the frame of the time that was asked for last. */
  get isCurrent(): boolean {
    return this.#stage !== 'away' && this.#stills.shown !== undefined && this.#work === undefined;
  }

  setPosition(height: number, width: number): void {
    this.#stills.size = { height, width };
  }

  /** The panel shows something else now, or nothing. */
  forget(): void {
    this.#stills.shown = undefined;
  }

  uninitialize(): void {
    this.#life.abort();
    this.#leave('away');
  }

  #ask(still: Still): void {
    this.#start();
    const { shown } = this.#stills;
    this.#stills.hasRecording = true;
    const isShown = shown?.metadata === still.metadata && +shown.time === +still.time;
    if (isShown && !this.#work) return;
    this.#stills.next = still;
    if (!this.#work) void this.#showNewest();
  }

  /** The request that is under way goes on: between many short recordings, others would follow it without end. */
  #showNothing(): void {
    this.#stills.next = undefined;
    this.#stills.hasRecording = false;
    this.#config.explain('empty');
  }

  #start(): void {
    if (this.#stage === 'here') return;
    this.#stage = 'here';
    this.#config.onStart();
  }

  #leave(stage: Stage): void {
    this.#stage = stage;
    this.#stills.next = undefined;
    this.#work?.abort();
    this.#work = undefined;
  }

  async #showNewest(): Promise<void> {
    const work = new AbortController();
    this.#work = work;
    const { signal } = work;
    const onFailure = () => signal.aborted || this.#config.explain('broken');
    const load = () => import('./video/showStills');
    const loaded = await loadPersistently(load, () => !signal.aborted, onFailure);
    await loaded?.showStills(this.#config, this.#stills, signal);
    if (this.#work === work) this.#work = undefined;
  }
}
