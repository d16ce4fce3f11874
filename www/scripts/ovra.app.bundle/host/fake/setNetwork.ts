import type { PhoneShell } from '../phoneShell';

const realFetch = window.fetch;
const refuse = () => Promise.reject(new TypeError('The phone is offline.'));

/** Takes the network from a fake phone, or gives it back. New requests fail; pictures and open sockets go on. */
export function setNetwork(shell: PhoneShell, isOnline: boolean): void {
  shell.connection = { type: isOnline ? 'wifi' : 'none' };
  window.fetch = isOnline ? realFetch : refuse;
  Object.defineProperty(navigator, 'onLine', { value: isOnline, configurable: true });
  document.dispatchEvent(new Event(isOnline ? 'online' : 'offline', { bubbles: true }));
}
