/*
 * Builds the list of cameras as a chain of memoized steps: the allowed cameras of the selection,
 * those of the wanted types, those that match the filter text, and finally the rows. Each step
 * depends on the identity of the one before, so an unchanged step spares those after it. The
 * header counts streams on both sides of the filter, while rows stay nested below their camera.
 */
import { type ReactNode, useEffect, useMemo } from 'react';
import ServerActions from '../../actions/ServerActions';
import { List } from '../../common/list/List';
import { ListHeader } from '../../common/list/ListHeader';
import { useExpandWhileFiltering, useListState } from '../../common/list/listState';
import { NoItems } from '../../common/list/NoItems';
import { useStores } from '../../libs/useStores';
import { onlyAllowed } from '../../stores/aggregators/may';
import { showLists } from '../../utils/showLists';
import {
  CAMERAS_PAGE_LIST,
  type CameraType,
  filterCameras,
  getExpandableIds,
  type RowOptions,
  toRows,
} from './cameraRows';
import { getCameras, getMenuSelections } from './cameraSelections';
import { countStreams } from './streams';

/** Lists and functions must stay the very same until they change: with new ones, all rows are made anew. */
type CamerasListProps = Omit<RowOptions, 'showSourceIndicators'> & {
  id: string;
  types: readonly CameraType[];
  /** Stands above the rows. */
  fixedItem?: ReactNode;
};

/** The cameras of all connected recorders that may be watched or searched, with the further streams of each below it. */
export function CamerasList({
  id,
  types,
  selectedItems,
  isItemDisabled,
  onItemTap,
  fixedItem,
}: CamerasListProps) {
  const { filterText, sort } = useListState(id);
  useEffect(() => showLists([ServerActions.fetchCameras]), []);
  // The page list for live video needs another right than all other lists; the menu's servers are
  // chosen by the same one.
  const right = id === CAMERAS_PAGE_LIST ? 'listCameras' : 'search';
  const chosen = useStores(() => onlyAllowed(right, getCameras(id, sort)));
  const selections = useStores(() => getMenuSelections(right));

  // Only the top level is tested, so a cloud copy below a recorder's camera stays even if its type
  // isn't wanted. A camera without a source matches no type and drops out.
  const cameras = useMemo(
    () => chosen.filter(({ source }) => types.some((type) => source instanceof type)),
    [chosen, types],
  );
  const filtered = useMemo(() => filterCameras(cameras, filterText), [cameras, filterText]);
  const rows = useMemo(() => {
    // With a single type, all rows would show the same origin, so indicators appear only from two
    // types on.
    const showSourceIndicators = types.length > 1;
    return toRows(filtered, { selectedItems, isItemDisabled, showSourceIndicators, onItemTap });
  }, [filtered, selectedItems, isItemDisabled, types, onItemTap]);
  // Taken from the cameras before filtering, so the keys stay the same while the user types.
  const expandableIds = useMemo(() => getExpandableIds(cameras), [cameras]);
  useExpandWhileFiltering(id, expandableIds);

  // A camera with two further streams and a cloud copy counts as 3, since the copy has no row.
  const header = (
    <ListHeader
      id={id}
      displayed={countStreams(filtered)}
      total={countStreams(cameras)}
      texts={{
        filteredContent: KZ._('Displaying {0} of {1} cameras.'),
        totalContent: KZ._('Displaying {0} cameras.'),
        totalContentSingle: KZ._('Displaying {0} camera.'),
      }}
      selections={selections}
    >
      {fixedItem}
    </ListHeader>
  );
  // The total is that before filtering, so a list emptied by the text alone still passes on a
  // number above zero.
  return (
    <List id={id} header={header} items={rows} noItems={<CamerasListErrorItem total={cameras.length} />} />
  );
}

/** Stands in place of the rows when there are none. */
export const CamerasListErrorItem = ({ total }: { total: number }) => (
  <NoItems
    call={ServerActions.fetchCameras}
    total={total}
    header={KZ.N_('No available Cameras')}
    body={KZ.N_('There are no cameras available for the current selection.')}
  />
);
