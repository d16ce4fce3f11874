import type { ItemId } from '../ItemId';
import { withQuery } from '../request/Request';

/**
 * Characters that items may take in an address. Many web servers refuse one of 8 KB, and there is more in it: the way to the web
 * service, which may lead through a relay, and the session.
 */
export const LONGEST_QUERY = 6000;

/** The records that a request can name, each by its parameter. */
type Kinds = Record<string, new (...args: never[]) => { id: ItemId }>;

/**
 * A path with the items in its query, in their order: "status.web?camera=7&trigger=3". Items of other kinds,
 * and those without an id, are left out.
 */
export function withItems(path: string, items: readonly object[], kinds: Kinds): string {
  const pairs = items.flatMap((item) =>
    Object.entries(kinds).flatMap(([name, Kind]) =>
      item instanceof Kind && item.id !== '' ? [`${name}=${encodeURIComponent(item.id)}`] : [],
    ),
  );
  return withQuery(path, pairs.join('&'));
}
