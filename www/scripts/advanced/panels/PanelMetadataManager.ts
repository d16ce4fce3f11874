import { pauseAfter, sleep } from '@brinmoor/renderer/parts';
import type { Camera } from '../../api-v2/video/Camera';
import type { Metadata } from '../../api-v2/video/Metadata';
import { publish, subscribe } from '../core/bus';
import type { PanelIndex } from '../core/messages';
import { playState } from '../core/types';
import type { Size } from './letterbox';
import { fetchStill } from './video/fetchStill';

type PanelMetadataConfig = {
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
  /** That of the panel. */
  #size: Size = { width: 0, height: 0 };
  /** What stands in the panel. */
  #shown: Still | undefined;
  /** What has yet to be asked for. */
  #next: Still | undefined;
  /** Whether anything was recorded at the newest time. */
  #hasRecording = false;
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
    return this.#shown !== undefined;
  }

  /** Whether the panel shows the frame of the time that was asked for last. */
  get isCurrent(): boolean {
    return this.#stage !== 'away' && this.#shown !== undefined && this.#work === undefined;
  }

  setPosition(height: number, width: number): void {
    this.#size = { height, width };
  }

  /** The panel shows something else now, or nothing. */
  forget(): void {
    this.#shown = undefined;
  }

  /** The panel has lost its picture. */
  replaceLost(): void {
    const lost = this.#shown;
    this.forget();
    if (lost && this.isHere && !this.#work) this.#ask(lost);
  }

  uninitialize(): void {
    this.#life.abort();
    this.#leave('away');
  }

  #ask(still: Still): void {
    this.#start();
    this.#hasRecording = true;
    const isShown = this.#shown?.metadata === still.metadata && +this.#shown.time === +still.time;
    if (isShown && !this.#work) return;
    this.#next = still;
    if (!this.#work) void this.#showNewest();
  }

  /** The request that is under way goes on: between many short recordings, others would follow it without end. */
  #showNothing(): void {
    this.#next = undefined;
    this.#hasRecording = false;
    this.#config.explain('empty');
  }

  #start(): void {
    if (this.#stage === 'here') return;
    this.#stage = 'here';
    this.#config.onStart();
  }

  #leave(stage: Stage): void {
    this.#stage = stage;
    this.#next = undefined;
    this.#work?.abort();
    this.#work = undefined;
  }

  /** Shows one frame after the other, until the newest one stands in the panel. One that fails is asked for until it comes. */
  async #showNewest(): Promise<void> {
    const { index, item, showStill, explain } = this.#config;
    const work = new AbortController();
    this.#work = work;
    const { signal } = work;
    let failures = 0;
    while (this.#next && !signal.aborted) {
      let still = this.#next;
      const take = () => {
        still = this.#next ?? still;
        this.#next = undefined;
        return this.#hasRecording ? still : undefined;
      };
      const onLate = () => this.#hasRecording && explain('late');
      const task = { camera: item, size: this.#size, take, onLate, signal };
      const picture = await fetchStill(task).catch(() => 'failed' as const);
      if (picture === 'failed') {
        if (signal.aborted) return;
        if (this.#hasRecording) explain('broken');
        publish('stillFailed');
        await sleep(pauseAfter(failures++), signal).catch(() => {});
        if (this.#hasRecording) this.#next ??= still;
      } else if (signal.aborted || !this.#hasRecording) picture?.close();
      else if (picture) {
        this.#shown = still;
        showStill(picture);
        picture.close();
        if (item.server.osd) publish('setSearchOsd', index, still.time);
        else publish('setTextOsd', index, '');
      } else explain('empty');
    }
    if (this.#work === work) this.#work = undefined;
  }
}
