import { uniq } from 'es-toolkit';
import type * as KZWEB2 from '../../../api-v2';
import ServerActions from '../../actions/ServerActions';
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
import { getFetchProgress } from '../../stores/aggregators/fetchProgress';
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
  const { targets, outdated, progress } = useStores(() => {
    const targets = VideoPushStore.getTargets(sort).filter(({ name }) => name);
    return { targets, outdated: findOutdated(targets, asked), progress: getProgress(asked) };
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
      <TargetsNotes targets={targets} failed={outdated} />
    </ListHeader>
  );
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
          progress.state === 'loading' ? (
            <LoadingItems />
          ) : progress.state === 'failed' ? (
            <FailedItems names={progress.names} />
          ) : (
            <DefaultEmptyList
              header={KZ.N_('No available targets')}
              body={KZ.N_('There are no targets available for the current selection.')}
            />
          )
        }
      />
      <DeliveryNews />
    </>
  );
}

const getServersWithPush = () =>
  getConnectedServers().filter((server) => server.getCurrentPermissions()?.livePermissions?.videoPush);

/** How far all that can be asked have come, and whether there are others that can't. */
function getProgress(
  asked: readonly AskedDisplays[],
): { state: 'loading' | 'complete' } | { state: 'failed'; names: readonly string[] } {
  const connections = getFetchProgress(ServerActions.performLogin, '');
  const outcomes = asked.map(({ service }) => VideoPushStore.getOutcome(service));
  if (connections.state === 'loading' || outcomes.includes(undefined)) return { state: 'loading' };
  const failed = asked.flatMap(({ service }, index) => (outcomes[index] === 'failed' ? service.name : []));
  const unconnected = connections.state === 'failed' ? connections.names : [];
  const names = uniq([...failed, ...unconnected]);
  return names.length > 0 ? { state: 'failed', names } : { state: 'complete' };
}

/** The names of the web services whose targets may have changed, since they don't answer now. */
function findOutdated(
  targets: readonly KZWEB2.VideoPushTarget[],
  asked: readonly AskedDisplays[],
): readonly string[] {
  const current = asked
    .map(({ service }) => service)
    .filter((service) => VideoPushStore.getOutcome(service) !== 'failed');
  const services = targets.flatMap(({ servers }) => servers[0]?.service ?? []);
  return uniq(services.filter((service) => !current.includes(service)).map(({ name }) => name));
}

const askForTargets = (group: AskedDisplays) => VideoPushActions.retrieveTargets.defer(group);

const toRow = (target: KZWEB2.VideoPushTarget): TargetRow => ({
  key: `videopush-${getVideoPushTargetKey(target)}`,
  content: drawTarget,
  target,
});

const drawTarget: TargetRow['content'] = ({ target }) => <VideoPushTargetsListItem target={target} />;
