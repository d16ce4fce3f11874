import { endingWith } from '@brinmoor/renderer/endingWith';
import { frameIntervalOf, JpegViewer, SIZE_REST, StreamFailure, sleep } from '@brinmoor/renderer/parts';
import { isNative } from '../../../api-v2/camera/formats';
import type { Camera } from '../../../api-v2/video/Camera';
import { subscribe } from '../../core/bus';
import { followSelectors } from '../../core/followSelectors';
import type { SelectorName } from '../../core/messages';
import { mode, playState } from '../../core/types';
import { hasSupportedCameraFormats } from '../../state/hasSupportedCameraFormats';
import { state } from '../../state/state';
import type { Size } from '../letterbox';
import type { ShownItemConfig } from '../ShownItem';
import { FrameRequests } from './FrameRequests';
import { frameSizeFor } from './frameSizeFor';
import { VideoItem, type VideoSource } from './VideoItem';

/** So many attempts in a row may fail before the panel says so. */
const ATTEMPTS = 15;

/** How much a frame can show, by what it is asked for in. The camera's own has no bounds. */
type Detail = { readonly width: number; readonly quality: number };

/** Shows a camera by asking for one JPEG after the other. */
export class PolledJpegItem extends VideoItem {
  /** What the selectors of the tool bar say; 0 until they have answered. */
  readonly #wish: Record<SelectorName, number> = { quality: 0, size: 0 };
  /** Milliseconds between two frames of the camera. */
  readonly #interval: number;
  readonly #requests = new FrameRequests();
  /** The last frame as it came, from which a paused picture is drawn sharply in another size. */
  #jpeg: Blob | undefined;
  /** That of the last frame. */
  #detail: Detail = { width: 0, quality: 0 };
  /** Ends when the panel and the selectors have stood still for a moment. */
  #sizeRest: number | undefined;
  /** Whether the search has gone on since the frame that is shown, so that a pause needs another one. */
  #hasMoved = false;
  #isHidden = false;
  /** When the next frame may be asked for. */
  #due = 0;
  /** Ends the pause of a panel that nobody sees, since it lies behind a zoomed one. */
  #wake: AbortController | undefined;

  constructor(config: ShownItemConfig<Camera>) {
    super(config);
    this.#interval = frameIntervalOf({ fps: config.item.sourceCamera.frameRate });
    subscribe('loadFramePanel', (panel) => panel === config.index && this.#loadOne(), this.signal);
    followSelectors((name, value) => {
      this.#wish[name] = value;
      this.update();
      this.#sharpenLater();
    }, this.signal);
  }

  override setPosition(height: number, width: number, top: number, left: number): void {
    super.setPosition(height, width, top, left);
    if (state.modes.main === mode.search && state.playState === playState.pause) void this.#drawAgain();
    this.#sharpenLater();
  }

  /** Once the size has come to rest, a paused picture is replaced by a better one, where there is one by now. */
  #sharpenLater(): void {
    clearTimeout(this.#sizeRest);
    this.#sizeRest = window.setTimeout(() => {
      const { width, quality } = this.#findDetail();
      const isBetter = width > this.#detail.width || quality > this.#detail.quality;
      if (this.hasPicture && isBetter) this.#loadOne();
    }, SIZE_REST);
  }

  async #drawAgain(): Promise<void> {
    const jpeg = this.#jpeg;
    const picture = jpeg && (await createImageBitmap(jpeg).catch(() => undefined));
    if (picture && this.hasPicture && jpeg === this.#jpeg) this.draw(picture, this.shapeOf(picture));
    picture?.close();
  }

  rest(isHidden: boolean): void {
    this.#isHidden = isHidden;
    if (!isHidden) this.#wake?.abort();
  }

  protected override isReady(): boolean {
    const { quality, size } = this.#wish;
    return quality > 0 && size > 0 && hasSupportedCameraFormats(this.config.item);
  }

  protected override onPlayState(): void {
    this.restart();
  }

  #loadOne(): void {
    if (state.modes.main !== mode.search || state.playState === playState.play) return; // its frames come anyway
    this.#hasMoved = true;
    this.restart();
  }

  protected override async play(source: VideoSource, signal: AbortSignal): Promise<void> {
    if (!this.config.item.sourceCamera.supportsGetFrame()) {
      this.showNothing();
      return;
    }
    const isStill = source !== 'live' && state.playState === playState.pause;
    if (isStill && this.hasPicture && !this.#hasMoved) return;
    this.#hasMoved ||= isStill; // until its frame is there, since another pause begins anew

    let failures = 0;
    let settle = () => {};
    const onAnswer = () => {
      failures = 0;
      this.#hasMoved = false;
      settle();
    };
    const viewer = new JpegViewer({
      signal,
      speed: isStill ? 0 : 1,
      show: (picture) => {
        this.show(picture, this.shapeOf(picture));
        onAnswer();
      },
      showNothing: () => {
        this.showNothing();
        onAnswer();
      },
      skip: () => {
        failures += 1;
      },
      fail: () => settle(),
    });

    for (;;) {
      if (failures > ATTEMPTS) {
        this.#hasMoved = true;
        throw new StreamFailure('retrievalError');
      }
      try {
        const jpeg = await this.#fetch(source, signal);
        const settled = new Promise<void>((resolve) => {
          settle = resolve;
        });
        viewer.show(jpeg, 0);
        if (isStill) await settled;
        if (isStill && failures === 0) return;
      } catch {
        signal.throwIfAborted();
        failures += 1;
      }
      await this.#pause(this.#due - performance.now(), signal);
    }
  }

  /** All panels keep the same beat, so that the network and the screen can rest in between. A timer may be a hair early. */
  #findNextBeat(): number {
    return (Math.floor((performance.now() + 1) / this.#interval) + 1) * this.#interval;
  }

  async #fetch(source: VideoSource, signal: AbortSignal): Promise<Blob | undefined> {
    const { item, streamId } = this.config;
    const searchId = source === 'live' ? undefined : source.searchId;
    let detail = this.#detail;
    const getAddress = () => {
      this.#due = this.#findNextBeat();
      detail = this.#findDetail();
      const { width, height } = this.#findSize();
      return item.getFrame(width, height, this.#wish.quality, searchId, streamId);
    };
    const wish = { isLive: source === 'live', interval: this.#interval, getAddress };
    this.#jpeg = await this.#requests.fetch(wish, signal);
    this.#detail = detail;
    return this.#jpeg;
  }

  #findSize(): Size {
    return frameSizeFor(this.config.item, this.size, this.#wish.size);
  }

  /** That of a frame that is asked for now. */
  #findDetail(): Detail {
    const { quality } = this.#wish;
    const size = { ...this.#findSize(), quality };
    return isNative(this.config.item, size) ? { width: Infinity, quality: Infinity } : size;
  }

  async #pause(time: number, signal: AbortSignal): Promise<void> {
    await sleep(time, signal);
    if (!this.#isHidden) return;
    const wake = endingWith(signal);
    this.#wake = wake;
    await new Promise((resolve) => wake.signal.addEventListener('abort', resolve));
    signal.throwIfAborted();
  }
}
