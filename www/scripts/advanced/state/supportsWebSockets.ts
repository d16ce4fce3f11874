import { state } from './state';

/** Whether the web service tells of changes through a socket, and isn't polled for them. */
export const supportsWebSockets = (): boolean => state.service?.websocket.isLegacy === false;
