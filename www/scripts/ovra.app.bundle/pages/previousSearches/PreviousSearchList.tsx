import { DefaultEmptyList } from '../../common/list/DefaultEmptyList';
import { List } from '../../common/list/List';
import type { ListEntry } from '../../common/list/ListEntry';
import { useStores } from '../../libs/useStores';
import AudioDeviceStore from '../../stores/AudioDeviceStore';
import CameraStore from '../../stores/CameraStore';
import SearchSelectionStore, { type SearchHistoryRecord } from '../../stores/SearchSelectionStore';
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
  SearchSelectionStore.getHistory().flatMap(({ items, ...search }) => {
    const sources = items.flatMap((item) => findSource(item) ?? []);
    return sources.length > 0 ? { ...search, sources } : [];
  });

/** A camera and a microphone may have the same key: then the name tells. */
function findSource({ key, name }: SearchHistoryRecord['items'][number]) {
  const found = [CameraStore.getCameraByKey(key), AudioDeviceStore.getAudioDeviceByKey(key)];
  return found.find((source) => source?.name === name) ?? found.find((source) => source !== undefined);
}
