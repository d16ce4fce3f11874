import type { Service } from '../Service';

/** Takes the place of the subscription channel on web services without one, by asking again and again. */
export class LegacyWebSocketHandler {
  constructor(readonly service: Service) {}
}
