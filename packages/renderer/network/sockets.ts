import { isLarger, type Size } from '../screen/geometry';
import { TRIAL } from '../tuning';

/**
 * By host, whether its WebSockets bring anything, as far as the present network has shown it. Behind some proxies they open and
 * stay silent.
 */
const hosts = new Map<string, 'heard' | 'silent'>();

/** Hosts whose first frame was there at once, though it is the largest of its stream. */
const quick = new Set<string>();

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

/** The first frame of a stream has come so many milliseconds after its socket was opened. */
export function noteFirstWait(address: string, wait: number): void {
  const host = hostOf(address);
  if (host && wait < TRIAL.quick) quick.add(host);
  else if (host) quick.delete(host);
}

export const isQuick = (address: string): boolean => quick.has(hostOf(address) ?? '');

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

/** By host, how many players may try larger streams at once, and when those have come to an end that do. */
const trials = new Map<string, { most: number; ends: readonly number[] }>();

const readTrials = (host: string) => {
  const { most, ends } = trials.get(host) ?? { most: 1, ends: [] };
  return { most, ends: ends.filter((end) => end > performance.now()) };
};

/**
 * Lets a player try for some time whether a larger stream comes through, unless enough others do. All share the network, and it may
 * carry some larger streams, but not those of sixteen players.
 */
export function beginTrial(address: string, longest: number): boolean {
  const host = hostOf(address) ?? '';
  const { most, ends } = readTrials(host);
  if (ends.length >= most) return false;
  trials.set(host, { most, ends: [...ends, performance.now() + longest] });
  return true;
}

/** A stream of this size has come through. Of the others, twice as many may now try theirs. */
export function noteCarried(address: string, size: Size): void {
  const host = hostOf(address);
  if (!host) return;
  const known = carried.get(host);
  if (!known || isLarger(size, known)) carried.set(host, size);
  const { most, ends } = readTrials(host);
  trials.set(host, { most: most + 1, ends: ends.slice(1) });
}

/** Nothing larger than this comes through, so nobody tries for some time. */
export function noteTooMuch(address: string, size: Size, pause: number): void {
  const host = hostOf(address);
  if (!host) return;
  carried.set(host, size);
  trials.set(host, { most: 1, ends: [performance.now() + pause] });
}

/** None where nobody has tried yet. */
export const getCarried = (address: string): Size | undefined => carried.get(hostOf(address) ?? '');

export const isSocket = (address: string): boolean => hostOf(address) !== undefined;

/** Another network may have another proxy, or none, and may carry more or less. */
export function forgetSockets(): void {
  hosts.clear();
  quick.clear();
  carried.clear();
  trials.clear();
  newNetwork.dispatchEvent(new Event('change'));
}

/** Calls back for each new network, until the signal aborts. */
export const followNetwork = (onChange: () => void, signal: AbortSignal): void =>
  newNetwork.addEventListener('change', onChange, { signal });

addEventListener('online', forgetSockets);
