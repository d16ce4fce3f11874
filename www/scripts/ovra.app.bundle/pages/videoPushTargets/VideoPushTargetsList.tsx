import type * as KZWEB2 from '../../../api-v2';
import VideoPushActions, { type AskedDisplays } from '../../actions/VideoPushActions';
import { DefaultEmptyList } from '../../common/list/DefaultEmptyList';
import { List } from '../../common/list/List';
import type { ListEntry } from '../../common/list/ListEntry';
import { ListHeader } from '../../common/list/ListHeader';
import { useListState } from '../../common/list/listState';
import { FailedItems, LoadingItems } from '../../common/list/NoItems';
import { Poll } from '../../common/Poll';
import { UxConstants } from '../../libs/UxConstants';
import { useStores } from '../../libs/useStores';
import { usePolledServers } from '../../monitors/usePolledServers';
import { getConnectedServers } from '../../stores/aggregators/Server';
import VideoPushStore from '../../stores/VideoPushStore';
import { getServiceKey, getVideoPushTargetKey } from '../../types/StoreUtils';
import { serviceMapServers } from '../../utils/serviceMapServers';
import { DeliveryNews } from './DeliveryNews';
import { TargetsNotes } from './TargetsNotes';
import styles from './VideoPushTargetsList.module.css';
import { VideoPushTargetsListItem } from './VideoPushTargetsListItem';

type TargetRow = ListEntry<{ target: KZWEB2.VideoPushTarget }>;

/** The displays of all web services, which are asked for them as long as it is shown. */
export function VideoPushTargetsList({ id }: { id: string }) {
  const { filterText, sort } = useListState(id);
  const asked = serviceMapServers(usePolledServers(getServersWithPush));
  const { targets, isComplete, failed } = useStores(() => {
    const outcomes = asked.map(({ service }) => ({ service, outcome: VideoPushStore.getOutcome(service) }));
    return {
      targets: VideoPushStore.getTargets(sort).filter(({ name }) => name),
      isComplete: outcomes.every(({ outcome }) => outcome !== undefined),
      failed: outcomes.filter(({ outcome }) => outcome === 'failed').map(({ service }) => service.name),
    };
  });
  const shown = filterText
    ? targets.filter((target) => VideoPushTargetsListItem.containsText(target, filterText))
    : targets;

  const header = (
    <ListHeader
      id={id}
      displayed={shown.length}
      total={targets.length}
      texts={{
        filteredContent: KZ._('Displaying {0} of {1} targets.'),
        totalContent: KZ._('Displaying {0} targets.'),
        totalContentSingle: KZ._('Displaying {0} target.'),
      }}
    >
      <TargetsNotes targets={targets} failed={targets.length > 0 ? failed : []} />
    </ListHeader>
  );
  const isAnswered = targets.length > 0 || (isComplete && failed.length === 0);
  return (
    <>
      {asked.map((group) => (
        <Poll
          key={getServiceKey(group.service)}
          action={askForTargets}
          args={[group]}
          interval={UxConstants.interval.medium}
        />
      ))}
      <List
        id={id}
        className={styles.list}
        header={header}
        items={shown.map(toRow)}
        noItems={
          isAnswered ? (
            <DefaultEmptyList
              header={KZ.N_('No available targets')}
              body={KZ.N_('There are no targets available for the current selection.')}
            />
          ) : isComplete ? (
            <FailedItems names={failed} />
          ) : (
            <LoadingItems />
          )
        }
      />
      <DeliveryNews />
    </>
  );
}

const getServersWithPush = () =>
  getConnectedServers().filter((server) => server.getCurrentPermissions()?.livePermissions?.videoPush);

const askForTargets = (group: AskedDisplays) => VideoPushActions.retrieveTargets.defer(group);

const toRow = (target: KZWEB2.VideoPushTarget): TargetRow => ({
  key: `videopush-${getVideoPushTargetKey(target)}`,
  content: drawTarget,
  target,
});

const drawTarget: TargetRow['content'] = ({ target }) => <VideoPushTargetsListItem target={target} />;
