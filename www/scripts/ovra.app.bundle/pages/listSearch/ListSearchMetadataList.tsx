import type { Clock } from '@brinmoor/recordings';
import { useMemo } from 'react';
import type * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import ListSearchPageActions from '../../actions/ListSearchPageActions';
import { TextButton } from '../../common/buttons/TextButton';
import { DefaultEmptyList } from '../../common/list/DefaultEmptyList';
import { FilterCount } from '../../common/list/FilterCount';
import { List } from '../../common/list/List';
import type { ListEntry } from '../../common/list/ListEntry';
import { ListFilterSection } from '../../common/list/ListFilterSection';
import { matchesText, useListState } from '../../common/list/listState';
import { PageTypes } from '../../libs/PageTypes';
import { getEntryId, type ListSearchEntry } from '../../libs/search/ListSearchEntry';
import type { Metadata } from '../../libs/search/Metadata';
import { formatString } from '../../libs/UiUtils';
import { useStores } from '../../libs/useStores';
import ApplicationStore from '../../stores/ApplicationStore';
import ListSearchPageStore from '../../stores/ListSearchPageStore';
import SearchStore from '../../stores/SearchStore';
import { recorderCameraOf } from '../../types/Camera';
import { OvraBinaryModeSortTypes } from '../../types/OvraBinaryModeSortTypes';
import { isCamera } from '../../types/SearchItem';
import { playEvent } from '../../utils/search/goToTime';
import { ErrorItem } from './ErrorItem';
import { ExpandingListFilter } from './ExpandingListFilter';
import {
  ListSearchMetadataListItem,
  type ListSearchMetadataListItemProps,
} from './ListSearchMetadataListItem';
import { filterByType, listEntries, sortEntries } from './listEntries';

type EventRow = ListEntry<{ source: ListSearchMetadataListItemProps }>;

type ListSearchMetadataListProps = { id: string; metadata: Metadata | null };

/** The events of a search, each with a picture. */
export function ListSearchMetadataList({ id, metadata }: ListSearchMetadataListProps) {
  const { filterText } = useListState(id);
  const { filterOptions, sortOption } = useStores(() => ({
    filterOptions: ListSearchPageStore.getFilterOptions(),
    sortOption: ListSearchPageStore.getFilterSortOption(),
  }));
  const sortStyle = useStores(ApplicationStore.getBinaryModeSortStyle);
  const clock = useStores(SearchStore.getClock);

  const entries = useMemo(
    () => filterByType(listEntries(metadata), filterOptions),
    [metadata, filterOptions],
  );
  const found = useFiltered(entries, filterText, clock);
  const rows = useMemo(() => {
    const isReversed = sortStyle !== OvraBinaryModeSortTypes.alphabetical;
    return sortEntries(found, sortOption, isReversed).map(
      (event): EventRow => ({
        key: getEntryId(event),
        content: drawRow,
        source: { event, clock, onTap: play },
      }),
    );
  }, [found, clock, sortOption, sortStyle]);

  return (
    <List
      id={id}
      items={rows}
      choice={JSON.stringify([filterOptions, sortOption, sortStyle])}
      noItems={metadata ? <ErrorItem service={findService(metadata)} /> : <DefaultEmptyList />}
      header={
        <>
          <ExpandingListFilter id={id} onExpandIconTap={showOptions} />
          <ListFilterSection>
            <FilterCount
              displayed={found.length}
              total={entries.length}
              filteredContent={KZ._('Displaying {0} of {1} events.')}
              totalContent={KZ._('Displaying {0} events.')}
              totalContentSingle={KZ._('Displaying {0} event.')}
            />
            <TextButton aria-haspopup="dialog" onTap={showOptions}>
              {formatString(KZ._('Sorting By: {0}'), [sortOption])}
            </TextButton>
          </ListFilterSection>
        </>
      }
    />
  );
}

/** The entries whose rows show a text. To word tens of thousands takes a while, so that is done once, and only if need be. */
function useFiltered(
  entries: readonly ListSearchEntry[],
  filterText: string,
  clock: Clock,
): readonly ListSearchEntry[] {
  const isFiltering = filterText !== '';
  const texts = useMemo(
    () => (isFiltering ? entries.map((event) => ListSearchMetadataListItem.getText({ event, clock })) : []),
    [entries, isFiltering, clock],
  );
  return useMemo(
    () =>
      isFiltering ? entries.filter((_, index) => matchesText([texts[index] ?? ''], filterText)) : entries,
    [entries, texts, isFiltering, filterText],
  );
}

const drawRow: EventRow['content'] = ({ source }) => <ListSearchMetadataListItem {...source} />;

const showOptions = () => void ListSearchPageActions.showFilterDialog(true);

function play(event: ListSearchEntry): void {
  playEvent(event);
  ApplicationActions.changePage(PageTypes.search);
}

/** The web service of the recorder that was searched. */
function findService({ items }: Metadata): KZWEB2.Service | undefined {
  const cameras = items.flatMap(({ source }) => (isCamera(source) ? (recorderCameraOf(source) ?? []) : []));
  return cameras[0]?.server.service;
}
