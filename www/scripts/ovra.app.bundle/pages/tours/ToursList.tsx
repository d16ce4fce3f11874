/*
 * Fetches the tours when the list appears and shows them as a tree, arranged by the selection and
 * sort order kept under the list's id. The store gives the entries, while the row functions turn
 * them into rows and answer the filter.
 */
import { useEffect } from 'react';
import TourActions from '../../actions/TourActions';
import { useListState } from '../../common/list/listState';
import { NoItems } from '../../common/list/NoItems';
import { TreeList } from '../../common/list/TreeList';
import { useStores } from '../../libs/useStores';
import { showLists } from '../../utils/showLists';
import { containsText, toRow } from './tourRows';
import { getTourList, TOUR_SELECTIONS } from './tourSelections';

/** The tours of all recorders in their folders. */
export function ToursList({ id }: { id: string }) {
  const { selection, sort } = useListState(id);
  // The empty dependency list makes this run on mount, not on each change of selection or sort;
  // what showLists returns goes to React as the effect's result.
  useEffect(() => showLists([TourActions.fetchTours]), []);
  const tours = useStores(() => getTourList(selection, sort));
  const totalContent = KZ._('Displaying {0} tours.');
  return (
    <TreeList
      id={id}
      items={tours}
      containsText={containsText}
      toRow={toRow}
      texts={{
        filteredContent: KZ._('Displaying {0} of {1} tours.'),
        totalContent,
        totalContentSingle: totalContent,
      }}
      selections={TOUR_SELECTIONS}
      noItems={
        <NoItems
          call={TourActions.fetchTours}
          total={tours.length}
          header={KZ.N_('No Available Tours')}
          body={KZ.N_('There are no tours available for the current selection.')}
        />
      }
    />
  );
}
