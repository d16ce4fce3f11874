import { isLarger, type Size } from '../screen/geometry';
import { TRIAL } from '../tuning';
import { hostOfSocket } from './hostOfSocket';
import { followNetwork } from './newNetwork';

/** What the present network has carried of the streams from one host. All its players share that. */
type Host = {
  /** The first frame was there at once, though it is the largest of a stream. */
  isQuick: boolean;
  /** The largest picture whose stream has come through steadily; none where nobody has tried. */
  carried?: Size;
  /** How many players may try larger streams at once, and when those have come to an end that do. */
  mostTrials: number;
  trialEnds: readonly number[];
};

const hosts = new Map<string, Host>();

followNetwork(() => hosts.clear());

function read(address: string): Host {
  const known = hosts.get(hostOfSocket(address) ?? '') ?? { isQuick: false, mostTrials: 1, trialEnds: [] };
  return { ...known, trialEnds: known.trialEnds.filter((end) => end > performance.now()) };
}

function change(address: string, changes: Partial<Host>): void {
  const host = hostOfSocket(address);
  if (host) hosts.set(host, { ...read(address), ...changes });
}

/** The first frame of a stream has come so many milliseconds after its socket was opened. */
export const noteFirstWait = (address: string, wait: number): void =>
  change(address, { isQuick: wait < TRIAL.quick });

export const isQuick = (address: string): boolean => read(address).isQuick;

export const getCarried = (address: string): Size | undefined => read(address).carried;

/**
 * Lets a player try for some time whether a larger stream comes through, unless enough others do: the network may carry some larger
 * streams, but not those of sixteen players.
 */
export function beginTrial(address: string): boolean {
  const { mostTrials, trialEnds } = read(address);
  if (trialEnds.length >= mostTrials) return false;
  change(address, { trialEnds: [...trialEnds, performance.now() + TRIAL.longest] });
  return true;
}

/** A larger stream has come through. In its place, two others may now try theirs. */
export function noteCarried(address: string, size: Size): void {
  const { carried = size, mostTrials, trialEnds } = read(address);
  change(address, {
    carried: isLarger(size, carried) ? size : carried,
    mostTrials: mostTrials + 1,
    trialEnds: trialEnds.slice(1),
  });
}

/** Nothing larger than this comes through, so nobody tries for some time. */
export const noteTooMuch = (address: string, carried: Size, pause: number): void =>
  change(address, { carried, mostTrials: 1, trialEnds: [performance.now() + pause] });
