import type { Server } from '../Server';

/** What a display can show. */
export const VideoPushCapabilities = {
  liveVideo: 0,
  liveAudio: 1,
  liveSerial: 2,
  liveDigitalPtz: 3,
  liveTours: 4,
  liveCustomLayouts: 5,
  liveFullScreen: 6,
  liveMaps: 7,
} as const;

/** A display that takes live content from other clients. */
export class VideoPushTarget {
  /** @param servers the recorders through which the display is reached */
  constructor(
    public id = '',
    public name = '',
    public servers: readonly Server[] = [],
    public capabilities: readonly number[] = [],
    public maxPanels = 0,
  ) {}
}
