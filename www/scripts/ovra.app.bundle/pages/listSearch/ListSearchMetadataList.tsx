/*
 * Turns the result of a search into rows in steps: list the entries, leave out types, match the
 * text, sort, and wrap each as a row. Each step is memoized on what it needs, so a new sort order
 * does not filter again, and a new filter text does not list again. The types, the order and its
 * direction come from stores, the text from the state of the list with this id. Above the rows
 * stand the filter, the counts and, if somebody has not answered, a note on that.
 */
import type { Clock } from '@brinmoor/recordings';
import { useMemo } from 'react';
import ApplicationActions from '../../actions/ApplicationActions';
import ListSearchPageActions from '../../actions/ListSearchPageActions';
import { TextButton } from '../../common/buttons/TextButton';
import { DefaultEmptyList } from '../../common/list/DefaultEmptyList';
import { FilterCount } from '../../common/list/FilterCount';
import { List } from '../../common/list/List';
import type { ListEntry } from '../../common/list/ListEntry';
import { ListFilterSection } from '../../common/list/ListFilterSection';
import { ListNote } from '../../common/list/ListNote';
import { matchesText, useListState } from '../../common/list/listState';
import { PageTypes } from '../../libs/PageTypes';
import { getEntryId, type ListSearchEntry } from '../../libs/search/ListSearchEntry';
import type { Metadata } from '../../libs/search/Metadata';
import { formatString } from '../../libs/UiUtils';
import { useStores } from '../../libs/useStores';
import ApplicationStore from '../../stores/ApplicationStore';
import ListSearchPageStore from '../../stores/ListSearchPageStore';
import SearchStore from '../../stores/SearchStore';
import { OvraBinaryModeSortTypes } from '../../types/OvraBinaryModeSortTypes';
import { isCloudCopy } from '../../types/SearchItem';
import { playEvent } from '../../utils/search/goToTime';
import { ExpandingListFilter } from './ExpandingListFilter';
import {
  ListSearchMetadataListItem,
  type ListSearchMetadataListItemProps,
} from './ListSearchMetadataListItem';
import { filterByType, listEntries, sortEntries } from './listEntries';

/**
 * The source holds the very props of the item, so that drawRow can spread them.
 */
type EventRow = ListEntry<{ source: ListSearchMetadataListItemProps }>;

/**
 * Shown when a search has ended without events and nobody was silent. Without any metadata, the
 * empty list falls back on its own words.
 */
const NO_EVENTS = {
  header: KZ.N_('No available events'),
  body: KZ.N_('There are no events available for the current selection.'),
};

/**
 * The id must be the same for the list state, the list and its filter box, or typing would not
 * reach these rows. The metadata is null as long as there is no result.
 */
type ListSearchMetadataListProps = { id: string; metadata: Metadata | null };

/** The events of a search, each with a picture. */
export function ListSearchMetadataList({ id, metadata }: ListSearchMetadataListProps) {
  const { filterText } = useListState(id);
  const { filterOptions, sortOption } = useStores(() => ({
    filterOptions: ListSearchPageStore.getFilterOptions(),
    sortOption: ListSearchPageStore.getFilterSortOption(),
  }));
  const sortStyle = useStores(ApplicationStore.getBinaryModeSortStyle);
  // Goes into both the rows and the texts that are searched, so that a typed time matches the time
  // on display.
  const clock = useStores(SearchStore.getClock);

  // Depends on the metadata alone, so the entries keep their identity while the user filters and
  // sorts. The steps below, and the pictures of the rows, are looked up by it or depend on it.
  const events = useMemo(() => listEntries(metadata), [metadata]);
  const entries = useMemo(() => filterByType(events, filterOptions), [events, filterOptions]);
  // Filtering comes before sorting, so that just the entries that are left have to be sorted.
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
  // Stays null without metadata, and is undefined when everybody has answered. In both cases an
  // empty list may say so.
  const silence = metadata && describeSilence(metadata);

  // The choice is a string, so it stays equal as long as the options are, even if they come as new
  // objects. With a silence to tell, noItems is false: the list must not claim that there are no
  // events when somebody may know of more. An example for the count: with one alarm and two
  // motions found and alarms switched off, it says 2 of 3.
  return (
    <List
      id={id}
      items={rows}
      choice={JSON.stringify([filterOptions, sortOption, sortStyle])}
      noItems={!silence && <DefaultEmptyList {...(metadata && NO_EVENTS)} />}
      header={
        <>
          <ExpandingListFilter id={id} onExpandIconTap={showOptions} />
          <ListFilterSection>
            <FilterCount
              displayed={found.length}
              total={events.length} // what the types leave out counts, since they outlast the search for which they were chosen
              filteredContent={KZ._('Displaying {0} of {1} events.')}
              totalContent={KZ._('Displaying {0} events.')}
              totalContentSingle={KZ._('Displaying {0} event.')}
            />
            <TextButton aria-haspopup="dialog" onTap={showOptions}>
              {formatString(KZ._('Sorting By: {0}'), [sortOption])}
            </TextButton>
          </ListFilterSection>
          {silence && <ListNote>{silence}</ListNote>}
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
  // The texts below depend on this flag and not on the text itself. Typing a second letter
  // therefore matches again, but words nothing again.
  const isFiltering = filterText !== '';
  const texts = useMemo(
    () => (isFiltering ? entries.map((event) => ListSearchMetadataListItem.getText({ event, clock })) : []),
    [entries, isFiltering, clock],
  );
  // Entries and texts go by the same index, which holds because the texts are made anew whenever
  // the entries change. Without a filter the array itself is returned, not a copy, so the rows are
  // not built again for nothing.
  return useMemo(
    () =>
      isFiltering ? entries.filter((_, index) => matchesText([texts[index] ?? ''], filterText)) : entries,
    [entries, texts, isFiltering, filterText],
  );
}

/**
 * Stands outside the component, as do the two functions below, so that each row gets the same
 * function at every drawing.
 */
const drawRow: EventRow['content'] = ({ source }) => <ListSearchMetadataListItem {...source} />;

const showOptions = () => void ListSearchPageActions.showFilterDialog(true);

function play(event: ListSearchEntry): void {
  // Sets the time and speed of the search before its page opens. An event that began 30 seconds
  // before the search plays from the start of the search.
  playEvent(event);
  ApplicationActions.changePage(PageTypes.search);
}

/** Says who may know of more events. A copy in the cloud is searched by itself only while its recorder is away. */
function describeSilence({ coverage, items }: Metadata): string | undefined {
  // The recorder comes first, since one reason at most is told: if both it and the cloud are
  // silent, the server is named. A cloud copy among the items counts as a silent recorder even
  // when the coverage is complete.
  if (!coverage.isComplete('recorder') || items.some(({ source }) => isCloudCopy(source))) {
    return KZ._('The server does not answer.');
  }
  // The recorder has answered if this line is reached, so whatever is still incomplete is the
  // cloud's part.
  if (!coverage.isComplete()) return KZ._('The cloud archive does not answer.');
  // A refusal is an answer, so it leaves the coverage complete and has to be asked for separately.
  return coverage.hasRefusal() ? KZ._('The cloud archive cannot be searched.') : undefined;
}
