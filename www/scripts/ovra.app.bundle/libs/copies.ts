import { memoize, partition, uniq } from 'es-toolkit';
import { groupBy } from '../../api-v2/util/groupBy';
import { type ByServerKey, type Filed, ROOT_ID } from './KZWEB2FolderUtil';

/* What several recorders have by the same name in the same folder: one view or tour that they share, or those of several sites. */

/** One view or one tour, and the recorders that have it. */
export type Shared<Item> = { copies: Copies<Item>; serverKeys: readonly string[] };

/** The first one says how it looks, and others add their parts. */
export type Copies<Item> = [Item, ...Item[]];

/** What stands where in a view or a tour, as a recorder means it. */
export type ListParts<Item> = (
  item: Item,
  serverKey: string,
) => readonly (readonly [place: unknown, content: unknown])[];

/**
 * Each view or tour once. Those that have something different in the same place are not the same.
 *
 * @param ownerKey the recorder or web service that is meant, if one is: of each name, only what it means by that
 */
export function groupCopies<Item extends Filed>(
  items: ByServerKey<Item>,
  listParts: ListParts<Item>,
  ownerKey?: string,
): Shared<Item>[] {
  // Without the recorder's list, nobody can tell whether a neighbour's is of the same site.
  if (ownerKey && !items[ownerKey] && ownerKey !== getServiceOf(ownerKey)) return [];
  const owners = new Owners(items, listParts);
  return groupNamesakes(items).flatMap((namesakes) => {
    if (ownerKey) return owners.findMeant(ownerKey, namesakes) ?? [];
    return owners.tellApart(namesakes);
  });
}

/** Whose each item is, and what that says about items of one name. */
class Owners<Item> {
  readonly #keys: ReadonlyMap<Item, string>;
  /** The first one for a place has it. */
  readonly #getParts: (item: Item) => ReadonlyMap<unknown, unknown>;

  constructor(items: ByServerKey<Item>, listParts: ListParts<Item>) {
    this.#keys = new Map(Object.entries(items).flatMap(([key, list]) => list.map((item) => [item, key])));
    this.#getParts = memoize((item) => new Map(listParts(item, this.#getKey(item)).toReversed()));
  }

  /** What the recorders mean by a name, each thing once. */
  tellApart(namesakes: Copies<Item>): Shared<Item>[] {
    const all = this.#describe(namesakes);
    if (this.#isOneThing(namesakes)) return [all];
    const found: Shared<Item>[] = [];
    for (const key of all.serverKeys) {
      const meant = found.some(({ serverKeys }) => serverKeys.includes(key))
        ? undefined
        : this.findMeant(key, namesakes);
      if (meant) found.push(meant);
    }
    return found;
  }

  /** Whether no two recorders have something different in the same place. */
  #isOneThing(copies: readonly Item[]): boolean {
    return copies.every((one, index) =>
      copies.every((other, place) => place <= index || this.#isSame(one, other)),
    );
  }

  #isSame(one: Item, other: Item): boolean {
    if (this.#getKey(one) === this.#getKey(other)) return true;
    const known = this.#getParts(one);
    for (const [place, content] of this.#getParts(other))
      if (known.has(place) && known.get(place) !== content) return false;
    return true;
  }

  /** What a recorder or a web service means by a name; nothing where only other web services have it. */
  findMeant(ownerKey: string, namesakes: Copies<Item>): Shared<Item> | undefined {
    const serviceKey = getServiceOf(ownerKey);
    const [own, others] = partition(namesakes, (copy) => this.#getKey(copy) === ownerKey);
    const [near, far] = partition(others, (copy) => getServiceOf(this.#getKey(copy)) === serviceKey);
    const [first, ...neighbours] = [...own, ...near];
    if (!first) return undefined;
    if (ownerKey === serviceKey) return this.#describe(this.#findSite(first, neighbours));
    if (own.length === 0) return this.#describe([first, ...neighbours]); // the recorder has none, so its neighbours' is meant
    const site = this.#findSite(first, neighbours);
    if (site.length <= neighbours.length) return this.#describe(site);
    // A web service that has something else in the same place is that of another site.
    const added = [...groupBy(far, (copy) => getServiceOf(this.#getKey(copy))).values()]
      .filter((parts) => this.#isOneThing([...site, ...parts]))
      .flat();
    return this.#describe(this.#isOneThing(added) ? [...site, ...added] : site);
  }

  /**
   * Of the recorders behind one web service, some may be of another site. Whoever could be of either counts for neither: a gap
   * misleads nobody.
   */
  #findSite(first: Item, neighbours: readonly Item[]): Copies<Item> {
    if (this.#isOneThing([first, ...neighbours])) return [first, ...neighbours];
    const [fitting, others] = partition(neighbours, (copy) => this.#isSame(first, copy));
    const own = fitting.filter((copy) => others.every((other) => !this.#isSame(copy, other)));
    return others.length > 0 && this.#isOneThing(own) ? [first, ...own] : [first];
  }

  #describe(copies: Copies<Item>): Shared<Item> {
    return { copies, serverKeys: uniq(copies.map((copy) => this.#getKey(copy))) };
  }

  #getKey(item: Item): string {
    return this.#keys.get(item) ?? '';
  }
}

function groupNamesakes<Item extends Filed>(items: ByServerKey<Item>): Copies<Item>[] {
  const namesakes = new Map<string, Copies<Item>>();
  for (const item of Object.values(items).flat()) {
    const place = `${item.folder?.id || ROOT_ID}\n${item.name}`;
    const known = namesakes.get(place);
    if (known) known.push(item);
    else namesakes.set(place, [item]);
  }
  return [...namesakes.values()];
}

const getServiceOf = (ownerKey: string): string => ownerKey.replace(/\/.*/s, '');
