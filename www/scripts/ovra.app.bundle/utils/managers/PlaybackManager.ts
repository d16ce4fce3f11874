import PanelActions from '../../actions/PanelActions';
import { followStores } from '../../libs/followStores';
import { getPanelGroupForPageType, PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import PanelStore from '../../stores/PanelStore';

/** Milliseconds. A stream that stays silent is given up after ten seconds, and the next one takes some more. */
const LONGEST_GAP = 15_000;

/**
 * Has video count as playing through a gap, as at a hitch, a step of a tour, or while another stream is opened. Live panels wait for
 * theirs through a whole outage: a screen that fell asleep meanwhile would stay dark after it.
 */
export class PlaybackManager {
  #end: ReturnType<typeof setTimeout> | undefined;
  readonly #unfollow = followStores(() => {
    const isMoving = PanelStore.isVideoMoving();
    if (isMoving || isLiveAwaited()) {
      clearTimeout(this.#end);
      this.#end = undefined;
      if (isMoving && !PanelStore.getState().isGapBridged) PanelActions.bridgePlaybackGap(true);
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

/** Whether the page on the screen has live panels that show their cameras as soon as these have video again. */
function isLiveAwaited(): boolean {
  const groupId = getPanelGroupForPageType(ApplicationStore.getCurrentPageInfo().pageId);
  if (groupId === PanelGroupTypes.search || PanelStore.getState().isHeld) return false;
  return PanelStore.getCameras(groupId).length > 0 || PanelStore.getAwaitedServerKeys(groupId).length > 0;
}
