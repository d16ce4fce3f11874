import type { PhoneShell } from '../phoneShell';

let isReachable = true;

// The application's own files lie on the phone itself.
const realFetch = window.fetch;
window.fetch = (address, options) => {
  const { url } = address instanceof Request ? address : new Request(address);
  if (isReachable || new URL(url).origin === location.origin) return realFetch(address, options);
  return Promise.reject(new TypeError('The phone is offline.'));
};

/** Such a name leads to nobody, so that the socket fails by itself. */
const NOWHERE = 'wss://nowhere.invalid/';

window.WebSocket = class extends WebSocket {
  constructor(address: string | URL, protocols?: string | string[]) {
    super(isReachable ? address : NOWHERE, protocols);
  }
};

/**
 * Takes the network from a fake phone, or gives it back. New requests and sockets fail; pictures and open sockets go on.
 * @param isTold whether the application hears of it. Some web views tell of no change.
 */
export function setNetwork(shell: PhoneShell, isOnline: boolean, isTold = true): void {
  isReachable = isOnline;
  shell.connection = { type: isOnline ? 'wifi' : 'none' };
  if (!isTold) return;
  Object.defineProperty(navigator, 'onLine', { value: isOnline, configurable: true });
  document.dispatchEvent(new Event(isOnline ? 'online' : 'offline', { bubbles: true }));
}
