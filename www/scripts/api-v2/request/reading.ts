import type { ItemId } from '../ItemId';
import { log } from '../Logging';
import { IETF2Date } from '../util/dates';
import { parseJson } from './replyText';

/*
 * Replies hold what recorders of many ages know, and what users have made there over many years. So each detail is read for
 * itself: one that is odd counts as missing, and an entry without what it needs is left out of its list. Whatever stands
 * beside them is read as ever.
 */

/** A record as it has come. Its members may be anything until a reader has taken them. */
export type Sent = Readonly<Record<string, unknown>>;

/** Reads one detail, or gives nothing where it is none. The name is that of the member which holds it. */
export type Reader<Detail> = (sent: unknown, name?: string) => Detail | undefined;

/** A text, also one that is sent as a number. */
export const textOf: Reader<string> = (sent) =>
  typeof sent === 'string' || typeof sent === 'number' ? `${sent}` : undefined;

/** A number, also one that is written as a text. */
export function numberOf(sent: unknown): number | undefined {
  const number = typeof sent === 'string' && sent.trim() !== '' ? Number(sent) : sent;
  return typeof number === 'number' && Number.isFinite(number) ? number : undefined;
}

/** Yes or no, also where it is sent as 1 or 0, or any of them as a text. */
export const flagOf: Reader<boolean> = (sent) => {
  const flag = typeof sent === 'string' ? parseJson(sent.toLowerCase()) : sent;
  return typeof flag === 'boolean' || typeof flag === 'number' ? Boolean(flag) : undefined;
};

/**
 * Whether a reply is the web service's own "no", and not the page of something in between. One that doesn't speak of success says
 * yes: older services don't.
 */
export function saysNo(reply: unknown): boolean {
  const record = typeof reply === 'string' ? parseJson(reply) : reply;
  return flagOf((record as Sent | null | undefined)?.success) === false;
}

/** An id, in the form in which it has come. */
export const idOf: Reader<ItemId> = (sent) =>
  (typeof sent === 'string' && sent !== '') || Number.isFinite(sent) ? (sent as ItemId) : undefined;

export const timeOf: Reader<Date> = (sent) => IETF2Date(sent) ?? undefined;

/** A detail without which the record that holds it can't be read. */
export const needed =
  <Detail>(read: Reader<Detail>) =>
  (sent: unknown, name?: string): Detail => {
    const detail = read(sent, name);
    if (detail === undefined) throw new TypeError(`"${name}" was expected`);
    return detail;
  };

/**
 * Where a record stands among others: first, unless it says otherwise. With an odd place it can't be read, or it would take
 * that of another one.
 */
export const placeOf = (sent: unknown, name?: string): number => needed(numberOf)(sent ?? 0, name);

type Readers = Readonly<Record<string, Reader<unknown>>>;

/** What is known of a record once it has been read. */
export type Details<Members extends Readers> = {
  [Name in keyof Members]: ReturnType<Members[Name]>;
};

/** What one of the readers that `recordOf` and `listOf` make gives. */
export type Read<Made extends Reader<unknown>> = Exclude<ReturnType<Made>, undefined>;

/** A record with these members. Others are left where they are. */
export function recordOf<Members extends Readers>(members: Members): Reader<Details<Members>> {
  const readers = Object.entries(members);
  return (sent) => {
    if (typeof sent !== 'object' || sent === null || Array.isArray(sent)) return undefined;
    const details: Record<string, unknown> = {};
    try {
      for (const [name, read] of readers) details[name] = read((sent as Sent)[name], name);
    } catch {
      return undefined;
    }
    return details as Details<Members>;
  };
}

/** Only those details that could be read: for a record that keeps what it has where nothing is told. */
export const knownOf = <Some extends object>(details: Some | undefined): Partial<Some> =>
  Object.fromEntries(
    Object.entries(details ?? {}).filter(([, detail]) => detail !== undefined),
  ) as Partial<Some>;

/** A list within a record. */
export const listOf =
  <Entry>(read: Reader<Entry>): Reader<Entry[]> =>
  (sent, name) =>
    Array.isArray(sent) ? readEntries(sent, read, name) : undefined;

/**
 * Reads a list of a reply. Recorders leave out one of which they have nothing, so a missing one is empty. Anything else in its place
 * makes the reply unreadable: the list is what was asked for.
 */
export function readList<Entry>(reply: Sent, name: string, read: Reader<Entry>): Entry[] {
  const sent = reply[name] ?? [];
  if (!Array.isArray(sent)) throw new TypeError(`"${name}" was expected`);
  return readEntries(sent, read, name);
}

/** Reads a text that was asked for. One that is missing is empty, and anything else makes the reply unreadable. */
export const readText = (reply: Sent, name: string): string => needed(textOf)(reply[name] ?? '', name);

/** The lists of which the log has said that they lack something. They may be asked for every second. */
const lacking = new Set<string>();

function readEntries<Entry>(sent: readonly unknown[], read: Reader<Entry>, name = ''): Entry[] {
  const entries: Entry[] = [];
  for (const one of sent) {
    const entry = read(one);
    if (entry !== undefined) entries.push(entry);
  }
  if (entries.length < sent.length && !lacking.has(name)) {
    lacking.add(name);
    log(`Entries of "${name}" could not be read:`, sent.length - entries.length, 'of', sent.length);
  }
  return entries;
}
