import { noop, once } from 'es-toolkit';
import type * as KZWEB2 from '../../../api-v2';
import { loadPersistently } from '../loadPersistently';
import { Suspension } from '../Suspension';
import type { AudioEngine, ConnectionReport } from './AudioEngine';
import type { AudioPlayer } from './AudioPlayer';
import type { AudioRequest } from './AudioRequest';
import { AudioUtils } from './AudioUtils';
import { audioOutput, type OutputState } from './audioOutput';

/**
 * `hidden`: nobody sees the page. `talking`: the microphone would hear the speaker. `standing`: the search doesn't play.
 * `refreshing`: a new log-in is being made. `idle`: live video has stopped as well, since nobody has touched the device for long.
 */
export type PauseReason = 'hidden' | 'talking' | 'standing' | 'refreshing' | 'idle';

export type PlaybackReport =
  | { kind: 'output'; state: OutputState }
  /** `unplayable`: it was given up, since this device can't be listened to. */
  | { kind: ConnectionReport | 'unplayable'; device: KZWEB2.AudioDevice };

/** The player, and what gives it its sound. */
const loadParts = (isRecorded: boolean) =>
  Promise.all([
    import('./AudioPlayer').then(({ AudioPlayer }) => AudioPlayer),
    isRecorded
      ? import('./SearchPcmAudioEngine').then(({ SearchPcmAudioEngine }) => SearchPcmAudioEngine)
      : import('./LivePcmAudioEngine').then(({ LivePcmAudioEngine }) => LivePcmAudioEngine),
  ]);

/** An alarm may begin to sound after an update of the web service, which has removed these files, and with nobody there. */
export const preloadLiveSound = (): void => void loadParts(false).catch(noop);

/** The one place where a microphone's sound is played. */
class PlaybackController {
  activeRequest: AudioRequest | undefined;
  readonly #listeners = new Set<(report: PlaybackReport) => void>();
  #player: AudioPlayer | undefined;
  #engine: AudioEngine | undefined;
  /** Ends when the engine is no longer wanted, which may be before it has loaded. */
  #engineLife = new AbortController();
  readonly #suspension = new Suspension<PauseReason>(() => {
    this.#player?.stop();
    // Live sound goes on with the present, and others may need its connection meanwhile.
    if (!this.activeRequest?.source.search) this.#removeEngine();
    return () => this.#sound();
  });

  constructor() {
    audioOutput.listen(() => this.#report({ kind: 'output', state: audioOutput.getState() }));
  }

  isSupported(): boolean {
    return AudioUtils.webAudioApiSupported();
  }

  /** Whether sound must wait for a gesture of the user. */
  isLocked(): boolean {
    return audioOutput.getState() === 'locked';
  }

  /** To be called within a gesture of the user. */
  unlock(): void {
    if (this.isSupported()) audioOutput.unlock();
  }

  isActive(): boolean {
    return this.activeRequest !== undefined && !this.#suspension.isSuspended();
  }

  /** Whether a device can be listened to at all, as its recorder lists it now. */
  canPlay({ enabled, supportsInput, frequency }: KZWEB2.AudioDevice): boolean {
    return this.isSupported() && enabled && supportsInput && frequency > 0;
  }

  /** Takes the place of whatever is playing. Gives whether the device can be listened to at all. */
  play(request: AudioRequest): boolean {
    this.stop();
    const { device } = request.source;
    if (!this.canPlay(device)) {
      this.#report({ kind: 'unplayable', device });
      return false;
    }
    this.unlock();
    this.activeRequest = request;
    this.#sound();
    return true;
  }

  /** Is silent until the last reason has ended, also for requests that are made meanwhile. */
  pause(reason: PauseReason): void {
    this.#suspension.suspend(reason);
  }

  resume(reason: PauseReason): void {
    this.#suspension.release(reason);
  }

  /** Fetches ahead what is heard once the search plays, which waits for its pictures. */
  prepare(): void {
    this.#engine?.prepare?.();
  }

  stop(): void {
    this.activeRequest = undefined;
    this.#removeEngine();
  }

  cleanup(): void {
    this.stop();
  }

  /** Reports until the returned function is called. */
  listen(listener: (report: PlaybackReport) => void): () => void {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  }

  #report(report: PlaybackReport): void {
    for (const listener of this.#listeners) listener(report);
  }

  #sound(): void {
    const request = this.activeRequest;
    if (!request) return;
    const isPaused = this.#suspension.isSuspended();
    if (this.#engine) {
      if (!isPaused) this.#player?.play();
    } else if (!isPaused || request.source.search) {
      void this.#loadEngine(request);
    }
  }

  async #loadEngine(request: AudioRequest): Promise<void> {
    this.#removeEngine();
    const { signal } = this.#engineLife;
    const { device, search } = request.source;
    const report = (kind: ConnectionReport) => signal.aborted || this.#report({ kind, device });
    const tellFailure = once(() => report('failing'));
    const load = () =>
      loadParts(search !== undefined).catch((error: unknown) => {
        tellFailure();
        throw error;
      });
    try {
      const [AudioPlayer, Engine] = await loadPersistently(load, signal);
      if (signal.aborted) return;
      this.#player ??= new AudioPlayer();
      this.#engine = new Engine(request, report);
      this.#player.setEngine(this.#engine);
      this.#sound();
    } catch {
      if (signal.aborted) return; // or else the engine couldn't be made
      this.stop();
      this.#report({ kind: 'unplayable', device });
    }
  }

  #removeEngine(): void {
    this.#engineLife.abort();
    this.#engineLife = new AbortController();
    this.#player?.removeEngine();
    this.#engine = undefined;
  }
}

export const AudioPlaybackController = new PlaybackController();
