import { endingWith } from '@brinmoor/renderer/endingWith';
import type { FrameReceiver } from '@brinmoor/renderer/h264';
import type { Subscription } from '../../../api-v2/channel/Subscription';
import { pubSubTopic } from '../../../api-v2/head/channelTypes';
import { log } from '../../../api-v2/Logging';
import { publish } from '../../core/bus';
import { loadQuietly } from '../../kit/loadLate';
import { state } from '../../state/state';
import { SocketItem } from './SocketItem';
import { subscribeVideo } from './subscribeVideo';
import type { VideoSource } from './VideoItem';

/** Milliseconds between two looks at whether the decoder gives pictures. */
const DECODING_CHECK_INTERVAL_MS = 2000;

/** Milliseconds for which decoders may fail, one after the other, without a picture. The browser may just be replacing them all. */
const FAILURE_PATIENCE_MS = 4000;

/**
 * Shows a live camera from the H.264 that the web service pushes. When the browser can't play it, the panel is asked to attach
 * the camera again, and then chooses JPEG.
 */
export class SocketH264Item extends SocketItem {
  #received = 0;
  #decoded = 0;
  /** Whether the stream is of a kind that can be decoded, once it has told. */
  #isPlayable: boolean | undefined;

  override isOutdated(): boolean {
    return super.isOutdated() || !state.localStorageInfo.settings.videoPanel.useSoftwareDecoding;
  }

  protected override async play(source: VideoSource, signal: AbortSignal): Promise<void> {
    if (source !== 'live') return; // the panel is about to choose another item
    const loaded = await loadQuietly(loadDecoder);
    signal.throwIfAborted();
    if (!loaded) throw new Error('There is no decoder.');
    const { isPlayable, open } = loaded;
    this.#checkDecoding(signal);

    let decode: FrameReceiver | undefined;
    /** When a decoder failed for the first time after the last picture. */
    let failingSince: number | undefined;
    const begin = () => {
      const end = endingWith(signal);
      decode = open({
        signal: end.signal,
        canvas: this.config.canvas,
        source: { fps: this.config.item.frameRate },
        show: (picture) => {
          this.#decoded += 1;
          failingSince = undefined;
          this.show(picture, this.size); // stretched over the whole panel
        },
        fail: () => {
          end.abort();
          decode = undefined;
          const now = performance.now();
          failingSince ??= now;
          if (now - failingSince > FAILURE_PATIENCE_MS) this.#fallBack('Decoders go on failing');
        },
      });
    };
    const onFrame = (
      _subscription: Subscription,
      _camera: string,
      data: Uint8Array<ArrayBuffer>,
      _isKey: boolean,
      time: Date,
    ) => {
      this.#received += 1;
      this.#isPlayable ??= isPlayable(data);
      if (this.#isPlayable === false) {
        this.#fallBack('SPS NAL unit indicates stream is not supported');
        return;
      }
      if (!decode) begin();
      decode?.({ data, isIframe: false }, time.getTime()); // an IDR frame is known by itself
    };
    await subscribeVideo(pubSubTopic.videoH264, this.config.item, source, onFrame, signal);
  }

  #checkDecoding(signal: AbortSignal): void {
    const enough = 2 * Math.max(1, this.config.item.frameRate); // not every recorder knows that
    // A busy page takes many frames at once, and then the decoder has had no time for them yet: the next look decides.
    let hadEnough = false;
    const timer = setInterval(() => {
      if (this.#decoded === 0 && !hadEnough) {
        hadEnough = this.#received >= enough;
        return;
      }
      clearInterval(timer);
      if (this.#decoded === 0) this.#fallBack('No frames decoded, profile may not be supported');
    }, DECODING_CHECK_INTERVAL_MS);
    signal.addEventListener('abort', () => clearInterval(timer));
  }

  #fallBack(reason: string): void {
    const { index, item, search } = this.config;
    log(`${reason}, switching to JPEG for camera: ${item.id}`);
    item.nativeDecodingFailed = true;
    publish('attachItemPanel', index, item, true, search);
  }
}

async function loadDecoder() {
  const { isPlayable } = await import('./h264/isPlayable');
  const open = globalThis.VideoDecoder
    ? (await import('@brinmoor/renderer/decodeWithCodecs')).decodeWithCodecs
    : (await import('./h264/decodeWithVideo')).decodeWithVideo;
  return { isPlayable, open };
}
