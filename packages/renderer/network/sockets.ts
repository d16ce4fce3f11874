import { hostOfSocket } from './hostOfSocket';
import { followNetwork } from './newNetwork';

/**
 * By host, whether its WebSockets bring anything, as far as the present network has shown it. Behind some proxies they open and
 * stay silent.
 */
const hosts = new Map<string, 'heard' | 'silent'>();

followNetwork(() => hosts.clear()); // another one may have another proxy, or none

/** A WebSocket has brought a frame. That also ends what was thought of the others. */
export function noteSocketFrame(address: string): void {
  const host = hostOfSocket(address);
  if (host) hosts.set(host, 'heard');
}

/** A camera that does have pictures has sent none by its WebSocket. Where another one has, the fault is its own. */
export function noteSilentSocket(address: string): void {
  const host = hostOfSocket(address);
  if (host && !hosts.has(host)) hosts.set(host, 'silent');
}

/** Whether an address is that of a WebSocket where none has brought a frame yet. */
export function isDoubtfulSocket(address: string): boolean {
  const host = hostOfSocket(address);
  return host !== undefined && hosts.get(host) !== 'heard';
}

/** Whether an address is that of a WebSocket where all are known to stay silent. */
export function isSilentSocket(address: string): boolean {
  const host = hostOfSocket(address);
  return host !== undefined && hosts.get(host) === 'silent';
}
