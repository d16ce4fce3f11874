import { DefaultEmptyList } from '../../common/list/DefaultEmptyList';
import { List } from '../../common/list/List';
import type { ListEntry } from '../../common/list/ListEntry';
import { useStores } from '../../libs/useStores';
import { findListedItem } from '../../stores/aggregators/listedItems';
import SearchSelectionStore, { type PreviousItem } from '../../stores/SearchSelectionStore';
import type { SearchItem } from '../../types/SearchItem';
import { type PreviousSearch, PreviousSearchItem } from './PreviousSearchItem';

/** The searches that were started from the page on which they are set up, as far as their sources are known now. */
export function PreviousSearchList({ id }: { id: string }) {
  const searches = useStores(listSearches);
  const rows = searches.map(
    (item, index): SearchRow => ({
      key: `previous-search-item-${item.start}-${index}`,
      content: drawSearch,
      item,
    }),
  );
  const noItems = (
    <DefaultEmptyList
      header={KZ.N_('No previous searches')}
      body={KZ.N_('There are no previous searches available.')}
    />
  );
  return <List id={id} items={rows} noItems={noItems} />;
}

type SearchRow = ListEntry<{ item: PreviousSearch }>;
const drawSearch: SearchRow['content'] = ({ item }) => <PreviousSearchItem item={item} />;

/** Those of which nothing is left, or not yet known, stay out of the list. */
const listSearches = (): readonly PreviousSearch[] =>
  SearchSelectionStore.getHistory().flatMap((search) => {
    const items = search.items.flatMap((item) => findItem(item) ?? []);
    return items.length > 0 ? { ...search, items } : [];
  });

/** A camera and a microphone may have the same key. Where the type isn't known, only the name tells which one was searched. */
function findItem({ itemType, ...item }: PreviousItem): SearchItem | undefined {
  if (itemType) return findListedItem({ ...item, itemType });
  const candidates = (['camera', 'audio'] as const).map((itemType) => findListedItem({ ...item, itemType }));
  return candidates.find((candidate) => candidate?.name === item.name);
}
