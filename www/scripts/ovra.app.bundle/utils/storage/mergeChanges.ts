import { isStoredDocument } from '../../types/StoredDocument';

/** By what an entry of a list is known, in whichever document. A web service has a slug, and stays the same under another name. */
const ID_NAME = /^(name|service|device|address)$|(key|id)$/i;

/** A part of a document before and after, here and in storage, where it may have another form. */
type Versions = readonly [here: unknown, hereNow: unknown, there: unknown, thereNow: unknown];

/** What is to stand there: with the changes from here, but for what has changed there as well. */
export function mergeChanges(...versions: Versions): unknown {
  const [here, hereNow, , thereNow] = versions;
  if (isSame(here, hereNow)) return thereNow;
  const [old, ours, oldTheirs, theirs] = versions.map(membersOf);
  if (!old || !ours || !oldTheirs || !theirs) return choose(...versions);

  const added = [...ours.keys()].filter((name) => !theirs.has(name));
  const isNewestFirst = ours.keys().next().value === added[0];
  const names = isNewestFirst ? [...added, ...theirs.keys()] : [...theirs.keys(), ...added];
  const isList = Array.isArray(thereNow);
  const merge = isList ? choose : mergeChanges; // half of one view and half of another would be neither
  const members = names
    .map(
      (name) => [name, merge(old.get(name), ours.get(name), oldTheirs.get(name), theirs.get(name))] as const,
    )
    .filter(([, value]) => value !== undefined);
  return isList ? members.map(([, value]) => value) : Object.fromEntries(members);
}

/** Decides about a log-in whose password isn't hidden in `after`. */
export type ChooseLogin = (after: unknown, whole: unknown, before: unknown) => unknown;

/**
 * What has changed from `before` to `after`, put into `whole`, which differs from `before` only in what was hidden there, such as
 * passwords, or what only a later version knows.
 */
export function addChanges(
  before: unknown,
  after: unknown,
  whole: unknown,
  chooseLogin: ChooseLogin,
): unknown {
  if (isSame(before, after) && !namesSecret(after)) return whole;
  if (whole === undefined) return after;
  if (isLogin(after)) return chooseLogin(after, whole, before);
  const [old, changed, hidden] = [before, after, whole].map(membersOf);
  if (!old || !changed || !hidden) return after;
  const names = new Set([...changed.keys(), ...[...hidden.keys()].filter((name) => !old.has(name))]);
  const members = Array.from(names, (name): [string, unknown] => [
    name,
    addChanges(old.get(name), changed.get(name), hidden.get(name), chooseLogin),
  ]).filter(([, value]) => value !== undefined);
  return Array.isArray(after) ? members.map(([, value]) => value) : Object.fromEntries(members);
}

const namesSecret = (value: unknown): boolean => JSON.stringify(value)?.includes('"credential":"') ?? false;

/** Whether it has a secret of the vault itself, and not only somewhere inside. */
const isLogin = (value: unknown): boolean =>
  isStoredDocument(value) &&
  Object.values(value).some((member) => isStoredDocument(member) && typeof member.credential === 'string');

const choose = (...[here, hereNow, there, thereNow]: Versions) =>
  isSame(here, hereNow) || !isSame(there, thereNow) ? thereNow : hereNow;

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other);

/** Nothing for what can only change as a whole. */
function membersOf(value: unknown = {}): ReadonlyMap<string, unknown> | undefined {
  if (!isStoredDocument(value)) return undefined;
  if (!Array.isArray(value)) return new Map(Object.entries(value));
  const members = new Map(value.map((entry) => [idOf(entry), entry]));
  return members.size === value.length ? members : undefined;
}

function idOf(entry: unknown): string {
  if (!isStoredDocument(entry)) return JSON.stringify(entry);
  const ids = Object.entries(entry).filter(([name]) => ID_NAME.test(name));
  return JSON.stringify(entry.slug ?? (ids.length > 0 ? ids : entry));
}
