import { Listing } from '@brinmoor/chain';
import type { Source } from '../types/Source';
import { watchUse } from './outdatedCalls';

/** The action that asks for a list. */
type Call = { id: string };

/** What a list may hold. Tours and the views of older web services have names where others have ids. */
type Item = {
  id?: unknown;
  deviceId?: unknown;
  guid?: string;
  name?: string;
  folder?: { id?: unknown } | null;
};

/** The session in which a group was read stands in front of its path. */
const GROUP_SESSION = /^(0x)?[0-9a-f-]+_(?=\/)/;

const keyOf = ({ id = '', deviceId, guid, name, folder }: Item): string =>
  JSON.stringify(id === '' ? [guid, name, folder?.id] : [deviceId, `${id}`.replace(GROUP_SESSION, '')]);

type Known = {
  listing: Listing<Item>;
  /** All that the last answer has brought that wasn't doubted. */
  answer?: readonly [list: readonly Item[], ...more: readonly unknown[]];
};

type KnownOfSource = { isStillInUse: () => boolean; byCall: Map<string, Known> };

/** What each web service and each recorder has listed since it was taken into use. */
const known = new WeakMap<Source, KnownOfSource>();

function getKnown(source: Source): KnownOfSource['byCall'] {
  const held = known.get(source);
  if (held?.isStillInUse()) return held.byCall;
  const byCall = new Map();
  known.set(source, { isStillInUse: watchUse(source), byCall });
  return byCall;
}

/**
 * Wraps the action that takes a list of a recorder or a web service: what was there before stays in it until it has been
 * missing several times in a row.
 *
 * @param call the action that has asked for it
 */
export function believe<Asked extends Source, Listed extends Item, More extends readonly unknown[]>(
  { id }: Call,
  take: (source: Asked, list: readonly Listed[], ...more: More) => void,
): (source: Asked, list: readonly Listed[], ...more: More) => void {
  return (source, list, ...more) => {
    const byCall = getKnown(source);
    const held: Known = byCall.get(id) ?? { listing: new Listing<Item>(keyOf) };
    const believed = held.listing.take(list);
    // Each answer numbers its folders anew: what was there fits only those that came with it.
    const isDoubted = more.length > 0 && held.listing.state === 'doubted';
    const answer = (isDoubted && held.answer) || ([believed, ...more] as const);
    byCall.set(id, { ...held, answer });
    take(source, ...(answer as readonly [readonly Listed[], ...More])); // one call brings one kind of things
  };
}

/** How far the list can be relied on that a call has brought last. */
export const getListingState = (source: Source, { id }: Call): Listing<Item>['state'] =>
  getKnown(source).get(id)?.listing.state ?? 'known';

/** Whether a list has come so lately that asking again would tell nothing new. */
export const isFreshList = (source: Source, { id }: Call): boolean =>
  getKnown(source).get(id)?.listing.isFresh === true;

/** Whether a list is known to be empty, and never held anything: nobody asks for it any more. */
export function isKnownEmpty(source: Source, { id }: Call): boolean {
  const listing = getKnown(source).get(id)?.listing;
  return listing?.isEmpty === true && listing.state === 'known';
}
