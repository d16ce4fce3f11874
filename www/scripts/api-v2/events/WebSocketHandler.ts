import type { Service } from '../Service';

/** The channel on which a web service reports changes as they happen. */
export class WebSocketHandler {
  constructor(readonly service: Service) {}
}
