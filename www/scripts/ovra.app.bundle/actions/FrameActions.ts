import type { Frame } from '@brinmoor/renderer';
import { appFlux } from '../libs/appFlux';
import type { Camera } from '../types/Camera';

/** A panel, by its group and its number there, and what it shows. */
export type ShownCamera = { id: string; slot: number; item: Camera };

export type ShownFrame = ShownCamera & {
  frame: Frame;
  time: Date;
  /** Whether the time is what the clock of its recorder says now. */
  tellsClock?: boolean;
};
export type FrameRates = ShownCamera & {
  /** Pictures a second, as they are seen and as they arrive. */
  rendered: number;
  loaded: number;
};

/** What the video panels report of their pictures. */
class FrameActionSet {
  setFrame(shown: ShownFrame) {
    return shown;
  }

  /** Tells that a panel has gone, and its picture with it. */
  deleteFrame(shown: ShownCamera) {
    return shown;
  }

  setFrameRate(rates: FrameRates) {
    return rates;
  }
}

const FrameActions = appFlux.createActions(FrameActionSet, 'FrameActions');
export default FrameActions;
