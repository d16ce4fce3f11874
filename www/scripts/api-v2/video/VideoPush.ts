import type { Service } from '../Service';

/** Registers this device as a display of a web service, and sends content to other displays. */
export class VideoPush {
  /** Names this device at its next registration; empty until the web service or the application gave one. */
  guid = '';

  constructor(readonly service: Service) {}
}
