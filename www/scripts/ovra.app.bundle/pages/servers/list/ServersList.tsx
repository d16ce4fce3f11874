import { DefaultEmptyList } from '../../../common/list/DefaultEmptyList';
import { List } from '../../../common/list/List';
import type { ListEntry } from '../../../common/list/ListEntry';
import { ListHeader } from '../../../common/list/ListHeader';
import { useListState } from '../../../common/list/listState';
import { ListItems } from '../../../libs/ListTypes';
import { useStores } from '../../../libs/useStores';
import { getServerRows } from './getServerRows';
import { ServerListServicePlaceholderItem } from './ServerListServicePlaceholderItem';
import { ServersListItem } from './ServersListItem';

type ServersListProps = {
  id: string;
  /** The key of the recorder or web service whose details stand beside the list. */
  selectedKey?: string;
  className?: string;
};

const SELECTIONS = [ListItems.all, ListItems.recent, ListItems.frequent];

type Row = { ownerKey: string; isSelected: boolean };

const drawServer = ({ ownerKey, isSelected }: ListEntry<Row>) => (
  <ServersListItem serverKey={ownerKey} selected={isSelected} />
);
const drawService = ({ ownerKey, isSelected }: ListEntry<Row>) => (
  <ServerListServicePlaceholderItem serviceKey={ownerKey} selected={isSelected} />
);

/** Every recorder, and every web service that has none. */
export function ServersList({ id, selectedKey, className }: ServersListProps) {
  const listState = useListState(id);
  const { servers, services, total, isChoiceDue } = useStores(() => getServerRows(listState));
  const toEntry = (content: typeof drawServer) => (ownerKey: string) => ({
    key: `server-${ownerKey}`,
    ownerKey,
    isSelected: ownerKey === selectedKey,
    content,
  });
  const items = [...servers.map(toEntry(drawServer)), ...services.map(toEntry(drawService))];
  // It stands where the count does: a line of its own would go with the first tick, and the rows would move under the finger.
  const hint = isChoiceDue ? KZ._('Tick the servers that you want.') : undefined;
  return (
    <List
      id={id}
      className={className}
      header={
        <ListHeader
          id={id}
          displayed={items.length}
          total={total}
          texts={{
            filteredContent: KZ._('Displaying {0} of {1} servers.'),
            totalContent: hint ?? KZ._('Displaying {0} servers.'),
            totalContentSingle: hint ?? KZ._('Displaying {0} server.'),
          }}
          selections={SELECTIONS}
        />
      }
      items={items}
      noItems={
        <DefaultEmptyList
          header={KZ.N_('No available servers')}
          body={KZ.N_('There are no servers available for the current selection.')}
        />
      }
    />
  );
}
