import { appFlux } from '../libs/appFlux';
import type { Tap, TapStage } from '../types/Tap';

export type TapProgress = { readonly tap: Tap; readonly stage: TapStage };

/** What becomes of the taps on doors, zones and triggers. `carryOutTap` tells of it. */
class TapActionSet {
  /** Takes the place of an earlier tap on the same item. */
  beginTap(tap: Tap) {
    return tap;
  }

  advanceTap(tap: Tap, stage: TapStage): TapProgress {
    return { tap, stage };
  }

  endTap(tap: Tap) {
    return tap;
  }
}

const TapActions = appFlux.createActions(TapActionSet, 'TapActions');
export default TapActions;
