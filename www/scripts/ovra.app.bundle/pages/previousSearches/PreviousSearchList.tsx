import { DefaultEmptyList } from '../../common/list/DefaultEmptyList';
import { List } from '../../common/list/List';
import type { ListEntry } from '../../common/list/ListEntry';
import { useStores } from '../../libs/useStores';
import { type ListedSearch, listSearches } from './listSearches';
import { PreviousSearchItem } from './PreviousSearchItem';

export function PreviousSearchList({ id }: { id: string }) {
  const searches = useStores(listSearches);
  const rows = searches.map(
    (search, index): SearchRow => ({
      key: `previous-search-item-${search.start.instant.getTime()}-${index}`,
      content: drawSearch,
      search,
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

type SearchRow = ListEntry<{ search: ListedSearch }>;
const drawSearch: SearchRow['content'] = ({ search }) => <PreviousSearchItem search={search} />;
