/*
 * Shows the views as a tree that can be filtered, sorted and narrowed by a selection. The list's
 * id leads to its selection and sort order, by which the entries are gathered from the stores,
 * while mounting asks for the recorders' views. What stands in for an empty list depends on
 * whether recorders could have supplied any of it.
 */
import { useEffect } from 'react';
import ViewActions from '../../actions/ViewActions';
import { DefaultEmptyList } from '../../common/list/DefaultEmptyList';
import { useListState } from '../../common/list/listState';
import { NoItems } from '../../common/list/NoItems';
import { TreeList } from '../../common/list/TreeList';
import { useStores } from '../../libs/useStores';
import { showLists } from '../../utils/showLists';
import { containsText, toRow } from './viewRows';
import { CLIENT_VIEWS_LIST_ITEM, getGroupedViews, VIEW_SELECTIONS } from './viewSelections';

/** The views of this device, and those of all recorders in their folders. */
export function ViewsList({ id }: { id: string }) {
  const { selection, sort } = useListState(id);
  // The empty dependency list keeps a new selection or sort order from asking the recorders again;
  // those two only regroup what the stores hold.
  useEffect(() => showLists([ViewActions.fetchViews]), []);
  const views = useStores(() => getGroupedViews(selection, sort));
  return (
    <TreeList
      id={id}
      items={views}
      containsText={containsText}
      toRow={toRow}
      texts={{
        filteredContent: KZ._('Displaying {0} of {1} views.'),
        totalContent: KZ._('Displaying {0} views.'),
        totalContentSingle: KZ._('Displaying {0} view.'),
      }}
      selections={VIEW_SELECTIONS}
      noItems={<ErrorItem isFetched={selection !== CLIENT_VIEWS_LIST_ITEM.key} total={views.length} />}
    />
  );
}

const EMPTY = {
  header: KZ.N_('No available views'),
  body: KZ.N_('There are no views available for the current selection.'),
};

/** @param isFetched whether some of the views would come from recorders */
const ErrorItem = ({ isFetched, total }: { isFetched: boolean; total: number }) =>
  isFetched ? (
    <NoItems call={ViewActions.fetchViews} total={total} {...EMPTY} />
  ) : (
    <DefaultEmptyList {...EMPTY} />
  );
