import type { Server } from '../Server';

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
