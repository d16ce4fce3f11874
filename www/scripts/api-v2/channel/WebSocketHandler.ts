import { LateHandler } from './LateHandler';

/** The subscription channel over a socket, which web services have before version 9.6. */
export class WebSocketHandler extends LateHandler {
  /** Where the browser has no sockets, this one asks again and again as well. */
  readonly isLegacy = !('WebSocket' in globalThis);
}
