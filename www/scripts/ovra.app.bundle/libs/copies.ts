import { memoize, partition, uniq } from 'es-toolkit';
import { groupBy } from '../../api-v2/util/groupBy';
import { serviceKeyFromServerKey } from '../types/StoreUtils';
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

/** Each view or tour once. Those that have something different in the same place are not the same. */
export function groupCopies<Item extends Filed>(
  items: ByServerKey<Item>,
  listParts: ListParts<Item>,
): Shared<Item>[] {
  const owners = new Owners(items, listParts);
  const pathOf = ({ folder, name }: Item) => `${folder?.id || ROOT_ID}\n${name}`;
  return groupCommon(Object.values(items).flat(), pathOf).flatMap((namesakes) => owners.tellApart(namesakes));
}

/** Whose each item is, and what that says about items of one name. */
class Owners<Item extends Filed> {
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
    // What a small shop has may fit into a large view, and yet is none of its parts.
    const alike = groupCommon(namesakes, ({ layout }) => `${layout}`);
    if (alike.length > 1) return alike.flatMap((copies) => this.tellApart(copies));
    const found: Shared<Item>[] = [];
    for (const key of all.serverKeys)
      if (!found.some(({ serverKeys }) => serverKeys.includes(key)))
        found.push(this.#describe(this.#findMeant(key, namesakes)));
    return found;
  }

  /** Whether no two recorders have something different in the same place. */
  #isOneThing(copies: readonly Item[]): boolean {
    if (this.#fitTogether(copies)) return true; // hundreds may share it, and comparing each two takes long
    return copies.every((one, index) =>
      copies.every((other, place) => place <= index || this.#isSame(one, other)),
    );
  }

  /** One recorder may have several by one name. */
  #isSame(one: Item, other: Item): boolean {
    return this.#getKey(one) === this.#getKey(other) || this.#fitTogether([one, other]);
  }

  #fitTogether(copies: readonly Item[]): boolean {
    const known = new Map<unknown, unknown>();
    for (const copy of copies)
      for (const [place, content] of this.#getParts(copy)) {
        if (known.has(place) && known.get(place) !== content) return false;
        known.set(place, content);
      }
    return true;
  }

  /** What a recorder means that has something by that name. */
  #findMeant(ownerKey: string, namesakes: Copies<Item>): Copies<Item> {
    const [own, others] = partition(namesakes, (copy) => this.#getKey(copy) === ownerKey);
    const isNear = (copy: Item) =>
      serviceKeyFromServerKey(this.#getKey(copy)) === serviceKeyFromServerKey(ownerKey);
    const [near, far] = partition(others, isNear);
    const [first = namesakes[0], ...neighbours] = [...own, ...near];
    const site = this.#findSite(first, neighbours);
    if (site.length <= neighbours.length) return site;
    // A web service that has something else in the same place is that of another site.
    const added = groupCommon(far, (copy) => serviceKeyFromServerKey(this.#getKey(copy)))
      .filter((parts) => this.#isOneThing([...site, ...parts]))
      .flat();
    return this.#isOneThing(added) ? [...site, ...added] : site;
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

const groupCommon = <Item>(items: readonly Item[], keyOf: (item: Item) => string): Copies<Item>[] =>
  [...groupBy(items, keyOf).values()].flatMap(([first, ...others]) => (first ? [[first, ...others]] : []));
