import PanelActions from '../../actions/PanelActions';
import { followStores } from '../../libs/followStores';
import PanelStore from '../../stores/PanelStore';

/** Milliseconds. A stream that stays silent is given up after ten seconds, and the next one takes some more. */
const LONGEST_GAP = 15_000;

/** Has video count as playing through a gap, as at a hitch, a step of a tour, or while another stream is opened. */
export class PlaybackManager {
  #end: ReturnType<typeof setTimeout> | undefined;
  readonly #unfollow = followStores(() => {
    if (PanelStore.isVideoMoving()) {
      clearTimeout(this.#end);
      this.#end = undefined;
      if (!PanelStore.getState().isGapBridged) PanelActions.bridgePlaybackGap(true);
    } else {
      this.#end ??= setTimeout(() => PanelActions.bridgePlaybackGap(false), LONGEST_GAP);
    }
  });

  cleanup(): void {
    this.#unfollow();
    clearTimeout(this.#end);
    PanelActions.bridgePlaybackGap(false);
  }
}
