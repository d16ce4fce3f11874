/*
 * Draws the event-monitoring profiles as a list that can be narrowed by a selection, sorted and
 * filtered by text. The list state kept under the id decides which profiles are taken from the
 * stores and which of them remain. Each remaining one becomes a row that knows whether it is the
 * active profile.
 */
import { useEffect } from 'react';
import type * as KZWEB2 from '../../../api-v2';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import { List } from '../../common/list/List';
import type { ListEntry } from '../../common/list/ListEntry';
import { ListHeader } from '../../common/list/ListHeader';
import { useListState } from '../../common/list/listState';
import { NoItems } from '../../common/list/NoItems';
import { useStores } from '../../libs/useStores';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import { getEventMonitorProfileKey } from '../../types/StoreUtils';
import { showLists } from '../../utils/showLists';
import { EventMonitorProfilesListItem } from './EventMonitorProfilesListItem';
import { getProfiles, PROFILE_SELECTIONS } from './profileSelections';

type ProfileRow = ListEntry<{ source: KZWEB2.EventMonitorProfile; selected: boolean }>;

export function EventMonitorProfilesList({ id }: { id: string }) {
  const { filterText, sort, selection } = useListState(id);
  // The empty dependency list asks for the profiles when the list mounts and not on every draw.
  // React takes what showLists returns as the clean-up.
  useEffect(() => showLists([EventMonitoringActions.fetchProfiles]), []);
  const profiles = useStores(() => getProfiles(selection, sort));
  // The key is compared by value below. Without an active profile there is no key, so no row is
  // marked.
  const activeKey = useStores(() => {
    const active = EventMonitoringStore.getActiveProfile();
    return active && getEventMonitorProfileKey(active);
  });
  // Both lists are needed further down: if 2 of 5 profiles match, the header gets 2 as displayed
  // and 5 as total.
  const shown = filterText
    ? profiles.filter((profile) => EventMonitorProfilesListItem.containsText({ profile }, filterText))
    : profiles;

  const header = (
    <ListHeader
      id={id}
      displayed={shown.length}
      total={profiles.length}
      texts={{
        filteredContent: KZ._('Displaying {0} of {1} profiles.'),
        totalContent: KZ._('Displaying {0} profiles.'),
        totalContentSingle: KZ._('Displaying {0} profile.'),
      }}
      selections={PROFILE_SELECTIONS}
    />
  );
  // The total is the one before the text filter, so 0 means that the selection itself is empty.
  const noItems = (
    <NoItems
      call={EventMonitoringActions.fetchProfiles}
      total={profiles.length}
      header={KZ.N_('No available profiles')}
      body={KZ.N_('There are no profiles available for the current selection.')}
    />
  );
  const items = shown.map((source): ProfileRow => {
    // There is one of each name, whichever recorder has reported it first.
    const selected = getEventMonitorProfileKey(source) === activeKey;
    return { key: `profile-${source.name}`, content: drawProfile, source, selected };
  });
  return <List id={id} header={header} items={items} noItems={noItems} />;
}

/**
 * Declared outside the component, it stays the same function from draw to draw. What it needs
 * comes with the row.
 */
const drawProfile: ProfileRow['content'] = ({ source, selected }) => (
  <EventMonitorProfilesListItem profile={source} selected={selected} />
);
