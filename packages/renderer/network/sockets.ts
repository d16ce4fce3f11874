import type { Size } from '../screen/geometry';

/**
 * By host, whether its WebSockets bring anything, as far as the present network has shown it. Behind some proxies they open and
 * stay silent.
 */
const hosts = new Map<string, 'heard' | 'silent'>();

/** By host, the largest picture whose stream has come through steadily. */
const carried = new Map<string, Size>();

const newNetwork = new EventTarget();

/** None for an address that isn't one of a WebSocket. */
const hostOf = (address: string): string | undefined => /^wss?:\/\/([^/?]+)/i.exec(address)?.[1];

/** A WebSocket has brought a frame. That also ends what was thought of the others. */
export function noteSocketFrame(address: string): void {
  const host = hostOf(address);
  if (host) hosts.set(host, 'heard');
}

/** A camera that does have pictures has sent none by its WebSocket. Where another one has, the fault is its own. */
export function noteSilentSocket(address: string): void {
  const host = hostOf(address);
  if (host && !hosts.has(host)) hosts.set(host, 'silent');
}

/** Whether an address is that of a WebSocket where none has brought a frame yet. */
export function isDoubtfulSocket(address: string): boolean {
  const host = hostOf(address);
  return host !== undefined && hosts.get(host) !== 'heard';
}

/** Whether an address is that of a WebSocket where all are known to stay silent. */
export function isSilentSocket(address: string): boolean {
  const host = hostOf(address);
  return host !== undefined && hosts.get(host) === 'silent';
}

/** Until when a player at a host tries whether a larger stream comes through. The others wait for what it finds. */
const trials = new Map<string, number>();

/** Streams of this size come through from the host of an address, or larger ones don't. */
export function noteCarried(address: string, size: Size): void {
  const host = hostOf(address);
  if (!host) return;
  carried.set(host, size);
  trials.delete(host);
}

/** Tells whether nobody else tries a larger stream from the same host, and has them wait. */
export function beginTrial(address: string, longest: number): boolean {
  const [host, now] = [hostOf(address) ?? '', performance.now()];
  const isFree = (trials.get(host) ?? 0) <= now;
  if (isFree) trials.set(host, now + longest);
  return isFree;
}

/** None where nobody has tried yet. */
export const getCarried = (address: string): Size | undefined => carried.get(hostOf(address) ?? '');

export const isSocket = (address: string): boolean => hostOf(address) !== undefined;

/** Another network may have another proxy, or none, and may carry more or less. */
export function forgetSockets(): void {
  hosts.clear();
  carried.clear();
  trials.clear();
  newNetwork.dispatchEvent(new Event('change'));
}

/** Calls back for each new network, until the signal aborts. */
export const followNetwork = (onChange: () => void, signal: AbortSignal): void =>
  newNetwork.addEventListener('change', onChange, { signal });

addEventListener('online', forgetSockets);
