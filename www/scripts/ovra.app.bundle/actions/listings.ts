import { Listing } from '@brinmoor/chain';
import type { Source } from '../types/Source';
import { watchUse } from './outdatedCalls';

/** The action that asks for a list. */
type Call = { id: string };

/** What a list may hold. Views and tours have names where others have ids. */
type Item = {
  id?: unknown;
  deviceId?: unknown;
  guid?: string;
  name?: string;
  folder?: { id?: unknown } | null;
};

const keyOf = ({ id, deviceId, guid, name, folder }: Item): string =>
  JSON.stringify(id === undefined ? [guid, name, folder?.id] : [deviceId, id]);

type Known = { isStillInUse: () => boolean; listings: Map<string, Listing<Item>> };

/** What each web service and each recorder has listed since it was taken into use. */
const known = new WeakMap<Source, Known>();

function getListings(source: Source): Known['listings'] {
  const held = known.get(source);
  if (held?.isStillInUse()) return held.listings;
  const listings = new Map();
  known.set(source, { isStillInUse: watchUse(source), listings });
  return listings;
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
    const listings = getListings(source);
    const listing = listings.get(id) ?? new Listing<Item>(keyOf);
    listings.set(id, listing);
    take(source, listing.take(list) as readonly Listed[], ...more); // one call brings one kind of things
  };
}

/** How far the list can be relied on that a call has brought last. */
export const getListingState = (source: Source, { id }: Call): Listing<Item>['state'] =>
  getListings(source).get(id)?.state ?? 'known';
