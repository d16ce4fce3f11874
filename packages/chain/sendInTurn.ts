import { HostLine } from './HostLine';
import { type Matter, Place, type Rank } from './Place';

export type { Rank };

export type Errand<Reply> = Omit<Matter, 'recorder' | 'thing'> & {
  /** Says which host is asked. What stands in it as `s` and `camera` tells whom behind it. */
  address: string;
  /** Gives it up, also while it waits. */
  signal?: AbortSignal | undefined;
  /** Is called with each turn. Gives nothing where nobody wants the answer any more. */
  send: (signal: AbortSignal) => Promise<Response | undefined> | undefined;
  read: (response: Response) => Promise<Reply>;
};

const lines = new Map<string, HostLine>();

/** Those who hear of each recorder that answers after a silence. */
const listeners = new Set<(host: string, recorder: string) => void>();

function tryAllAnew(): void {
  for (const line of lines.values()) line.tryAnew();
}

/** As those hear it who follow returns. */
export const hostOf = (address: string): string => new URL(address, location.href).host;

function lineTo(address: string): HostLine {
  const host = hostOf(address);
  const tell = (recorder: string) => {
    for (const hear of listeners) hear(host, recorder);
  };
  if (lines.size === 0) addEventListener('online', tryAllAnew);
  const line = lines.get(host) ?? new HostLine(tell);
  lines.set(host, line);
  return line;
}

/** The values of some names in an address. Some paths have ";" between their fields. */
const fieldsOf = (address: string, names: string): string =>
  Array.from(address.matchAll(new RegExp(`[?&;](?:${names})=([^&;]*)`, 'g')), ([, value = '']) =>
    decodeURIComponent(value),
  ).join(' ');

/**
 * The one way to a host for whatever can wait: pictures, questions, and what opens a session. A browser sends a host six requests
 * at a time, so all of them share four turns, and commands never wait. What was cut off for others is sent again.
 */
export async function sendInTurn<Reply>(errand: Errand<Reply>): Promise<Reply | undefined> {
  const { address, signal, send, read } = errand;
  signal?.throwIfAborted();
  const line = lineTo(address);
  // Older web services steer a search without naming its recorder.
  const recorder = fieldsOf(address, 's') || fieldsOf(address, 'search_id');
  const [path] = address.split('?');
  const place = new Place({
    ...errand,
    recorder,
    thing: `${recorder} ${path} ${fieldsOf(address, 'camera|device')}`,
  });
  const giveUp = () => line.giveUp(place, signal?.reason);
  signal?.addEventListener('abort', giveUp);
  try {
    for (;;) {
      const connection = errand.rank === 'atOnce' ? line.pass(place) : await line.takeTurn(place);
      try {
        connection.signal.throwIfAborted(); // it may have been given up in the same moment
        const response = await send(connection.signal);
        if (!response) return undefined;
        line.hear(place);
        return await read(response);
      } catch (error) {
        connection.abort(); // frees it where nobody has read the whole reply
        if (place.end !== 'cutOff') {
          if (place.end !== 'givenUp') line.silences.noteFailure(place);
          throw error;
        }
      } finally {
        line.leave(place);
      }
    }
  } finally {
    signal?.removeEventListener('abort', giveUp);
  }
}

/** Whether a recorder was asked, by its session, and answers nothing. */
export const isSilent = (address: string, session: string): boolean =>
  lineTo(address).silences.isSilent(session);

/** The same, while others at its host do answer. */
export const isAloneSilent = (address: string, session: string): boolean =>
  lineTo(address).silences.isAloneSilent(session);

/** The user needs a recorder. If it is silent, it is tried at once. */
export const tryAnew = (address: string, session: string): void => lineTo(address).tryAnew(session);

/** Gives up what was asked of a recorder under a session, which has ended. */
export const giveUpAll = (address: string, session: string): void =>
  lineTo(address).giveUpAll(session, new DOMException('The session has ended.', 'AbortError'));

/** Tells of each recorder that answers after a silence, until the returned function is called. */
export function followReturns(hear: (host: string, recorder: string) => void): () => void {
  listeners.add(hear);
  return () => void listeners.delete(hear);
}
