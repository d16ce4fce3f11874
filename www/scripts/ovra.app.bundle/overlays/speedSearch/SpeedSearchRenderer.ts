import type { PlayerHandle } from '@brinmoor/renderer';
import { loadStill } from '../../libs/video/loadStill';
import { findPlayedStill, type PlayedStill } from '../../stores/aggregators/searchStills';
import SearchStore from '../../stores/SearchStore';
import type { Camera } from '../../types/Camera';

/** Milliseconds after which the user is told that a picture is on its way. */
const PATIENCE = 1000;

/** Milliseconds before a recorder is asked again that has failed to send a picture. */
const NO_SCRUB_TIMEOUT = 250;

/**
 * Hands a player single pictures of the time to which the search is dragged. One request is under way at a time, and
 * what the finger has passed over meanwhile is never asked for.
 */
export class SpeedSearchRenderer {
  readonly #camera: Camera;
  readonly #player: PlayerHandle;
  readonly #life = new AbortController();
  #isBusy = false;
  #shownKey: string | undefined;

  constructor(camera: Camera, player: PlayerHandle) {
    this.#camera = camera;
    this.#player = player;
    this.#life.signal.addEventListener(
      'abort',
      SearchStore.listen(() => this.#follow()),
    );
    this.#follow();
  }

  /** Leaves the last picture where it is. */
  stop(): void {
    this.#life.abort();
  }

  #follow(): void {
    const wanted = this.#isBusy ? undefined : this.#findWanted();
    if (wanted && wanted.key !== this.#shownKey) void this.#show(wanted);
  }

  #findWanted(): PlayedStill | undefined {
    const time = SearchStore.getSpeedSearchTime();
    const size = this.#player.getStillSize(this.#camera.resolution());
    return time ? findPlayedStill(this.#camera, time, size) : undefined;
  }

  async #show(wanted: PlayedStill): Promise<void> {
    const { signal } = this.#life;
    let still = wanted;
    const find = () => {
      still = this.#findWanted() ?? still;
      return still.address;
    };
    const lateness = setTimeout(() => this.#player.awaitStill(), PATIENCE);
    this.#isBusy = true;
    try {
      const picture = await loadStill(find, signal);
      if (signal.aborted) return picture?.close();
      this.#player.showStill(still.time, picture && { picture, camera: this.#camera.resolution() });
      picture?.close();
      this.#shownKey = still.key;
    } catch {
      if (signal.aborted) return;
      this.#player.awaitStill(still.time);
      await new Promise((resolve) => setTimeout(resolve, NO_SCRUB_TIMEOUT));
    } finally {
      clearTimeout(lateness);
      this.#isBusy = false;
    }
    if (!signal.aborted) this.#follow();
  }
}
