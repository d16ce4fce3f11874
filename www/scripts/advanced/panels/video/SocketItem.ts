import type { Camera } from '../../../api-v2/video/Camera';
import { subscribe } from '../../core/bus';
import { mode } from '../../core/types';
import { state } from '../../state/state';
import type { ShownItemConfig } from '../ShownItem';
import { VideoItem } from './VideoItem';

const isSearching = () => state.modes.main === mode.search;

/** Shows a camera whose frames the web service pushes through its socket. */
export abstract class SocketItem extends VideoItem {
  readonly #isRecorded = isSearching();

  constructor(config: ShownItemConfig<Camera>) {
    super(config);
    const { server } = config.item;
    // A subscription ends with the session under which it was made.
    subscribe('serverLoaded', (id, isLoaded) => isLoaded && id === server.id && this.restart(), this.signal);
  }

  /** Recordings come in other forms than live video. */
  isOutdated(): boolean {
    return isSearching() !== this.#isRecorded;
  }
}
