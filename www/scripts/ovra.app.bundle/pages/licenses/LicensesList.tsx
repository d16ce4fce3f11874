/*
 * Turns the licenses that have been read into list rows. Those not active here are dropped first,
 * then the filter text is applied, and what remains is sorted and drawn by LicensesListItem. The
 * header compares the count after the filter with the count before it.
 */
import { DefaultEmptyList } from '../../common/list/DefaultEmptyList';
import { hideCount } from '../../common/list/hideCount';
import { List } from '../../common/list/List';
import type { ListEntry } from '../../common/list/ListEntry';
import { ListHeader } from '../../common/list/ListHeader';
import { useListState } from '../../common/list/listState';
import { LoadingItems } from '../../common/list/NoItems';
import type { LicenseItem } from '../../libs/LicenseItem';
import { LicensesListItem, type LicensesListItemProps } from './LicensesListItem';
import { sortLicenses } from './licenseList';
import { useLicenses } from './useLicenses';

/**
 * The toolbar of the licenses page gets the same id, which is how its filter and sort reach this
 * list.
 */
export const LICENSES_LIST_ID = 'licenses-list';

type LicenseRow = ListEntry<LicensesListItemProps>;

/** The libraries of others that the application ships, by their licence texts. */
export function LicensesList({ selected }: { selected?: LicenseItem }) {
  const { filterText, sort } = useListState(LICENSES_LIST_ID);
  const result = useLicenses();
  // While loading or after a failure the list is empty, so the matching entry of NO_ITEMS is
  // shown.
  const licenses = result.state === 'loaded' ? result.licenses.filter((license) => license.active()) : [];
  const filtered = licenses.filter((license) => LicensesListItem.containsText({ license }, filterText));
  // Sorting works in place, which is harmless here because filter has made a new array. A row is
  // selected by identity, so an equal license in another object would not be marked.
  const rows = sortLicenses(filtered, sort).map(
    (license): LicenseRow => ({
      key: license.path + license.libs[0],
      content: drawRow,
      license,
      selected: license === selected,
    }),
  );

  const header = (
    <ListHeader
      id={LICENSES_LIST_ID}
      displayed={filtered.length}
      total={licenses.length}
      texts={{
        filteredContent: KZ._('Displaying {0} of {1} modules.'),
        totalContent: KZ._('Displaying {0} modules.'),
        totalContentSingle: KZ._('Displaying {0} modules.'),
      }}
    />
  );
  return <List id={LICENSES_LIST_ID} header={header} items={rows} noItems={NO_ITEMS[result.state]} />;
}

const drawRow: LicenseRow['content'] = ({ license, selected }) => (
  <LicensesListItem license={license} selected={selected} />
);

/**
 * Keyed by the state of the reading. The text for 'loaded' also serves when the filter finds
 * nothing.
 */
const NO_ITEMS = {
  loading: <LoadingItems />,
  failed: (
    <div ref={hideCount} role="status">
      <DefaultEmptyList
        header={KZ.N_('Loading has failed')}
        body={KZ.N_('The list of modules could not be read.')}
      />
    </div>
  ),
  loaded: (
    <DefaultEmptyList
      header={KZ.N_('No Available Modules')}
      body={KZ.N_('There are no modules available for the current selection.')}
    />
  ),
};
