import { findPeerInUse } from '../../stores/aggregators/fetchProgress';
import { findListedItem, getListedName, isStillThere } from '../../stores/aggregators/listedItems';
import SearchSelectionStore, {
  type PreviousItem,
  type PreviousSearch,
} from '../../stores/SearchSelectionStore';
import type { KeptItem, SearchItem } from '../../types/SearchItem';
import { serverKeyFromItemKey } from '../../types/StoreUtils';

/** A previous search with what is left of it. */
export type ListedSearch = Omit<PreviousSearch, 'items'> & {
  /** At least one. */
  items: readonly KeptItem[];
  /** Those that can be searched now: none as long as their recorder is awaited. */
  listed: readonly SearchItem[];
  /** The name of that recorder, or of its web service until that has listed it. */
  owner: string;
};

/** The searches that were started from the page on which they are set up, but for those of which nothing is left. */
export const listSearches = (): readonly ListedSearch[] =>
  SearchSelectionStore.getHistory().flatMap((search) => {
    const items = search.items.flatMap((item) => findKept(item) ?? []);
    const [first] = items;
    if (!first) return [];
    const listed = items.flatMap((item) => findListedItem(item) ?? []);
    const owner = findPeerInUse(serverKeyFromItemKey(first.key))?.name ?? '';
    return { ...search, items, listed, owner };
  });

/**
 * What was kept, under the name that it has now. A camera and a microphone may have the same key. Where the type isn't known, only
 * the name tells which one was searched.
 */
function findKept({ itemType, ...item }: PreviousItem): KeptItem | undefined {
  const candidates = itemTypes
    .filter((type) => type === (itemType ?? type))
    .map((type): KeptItem => ({ ...item, itemType: type }));
  const isMeant = (kept: KeptItem) => itemType !== undefined || getListedName(kept) === item.name;
  const found = candidates.find((kept) => isStillThere(kept) && isMeant(kept));
  return found && { ...found, name: getListedName(found) };
}

const itemTypes = ['camera', 'audio'] as const;
