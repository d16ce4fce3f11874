/*
 * Lists the targets from the store and keeps them current by polling. The servers that may push
 * are grouped by web service, and each group gets its own Poll, whose answers reach the list
 * through VideoPushStore. From the same groups come the progress shown when there are no rows and
 * the names of services whose rows may be old. The text filter narrows the rows alone, while notes
 * and totals go by the full list.
 */
import { uniq } from 'es-toolkit';
import type * as KZWEB2 from '../../../api-v2';
import ServerActions from '../../actions/ServerActions';
import VideoPushActions, { type AskedDisplays } from '../../actions/VideoPushActions';
import { List } from '../../common/list/List';
import type { ListEntry } from '../../common/list/ListEntry';
import { ListHeader } from '../../common/list/ListHeader';
import { useListState } from '../../common/list/listState';
import { NoRows } from '../../common/list/NoItems';
import { Poll } from '../../common/Poll';
import { UxConstants } from '../../libs/UxConstants';
import { isSame, useStores } from '../../libs/useStores';
import { usePolledServers } from '../../monitors/usePolledServers';
import { type FetchProgress, getFetchProgress } from '../../stores/aggregators/fetchProgress';
import { follow } from '../../stores/aggregators/follow';
import { may } from '../../stores/aggregators/may';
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
  // One group for each web service, so that a service with several servers is asked once per
  // round.
  const asked = serviceMapServers(usePolledServers(mayPush));
  // The selector builds a new object on each run, so isSame is given to compare the results by
  // content.
  const { targets, outdated, progress } = useStores(() => {
    // Targets without a name are dropped before anything is counted, so they appear neither in the
    // rows nor in the total.
    const targets = VideoPushStore.getTargets(sort).filter(({ name }) => name);
    return { targets, outdated: findOutdated(targets, asked), progress: getProgress(asked) };
  }, isSame);
  // With 7 targets of which 2 contain the text, the header gets 2 as displayed and 7 as total.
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
          <NoRows
            progress={progress}
            total={targets.length}
            header={KZ.N_('No available targets')}
            body={KZ.N_('There are no targets available for the current selection.')}
          />
        }
      />
      <DeliveryNews />
    </>
  );
}

const mayPush = (server: KZWEB2.Server) => may('push', server);

/** How far the web services have come with their displays, also those that can't be asked. */
function getProgress(asked: readonly AskedDisplays[]): FetchProgress {
  // The logins count too: until they are through, further web services may join those that are
  // asked.
  const connections = getFetchProgress(ServerActions.performLogin, '');
  const outcomes = asked.map(({ service }) => ({ service, outcome: VideoPushStore.getOutcome(service) }));
  // An outcome of undefined means that a service hasn't answered yet. One such service keeps the
  // whole list loading, even if another has already failed.
  const isAsking = outcomes.some(({ outcome }) => outcome === undefined);
  if (connections.state === 'loading' || isAsking) return { state: 'loading' };
  const failed = outcomes
    .filter(({ outcome }) => outcome === 'failed')
    .map(({ service }) => follow(service).name);
  // Without a failed service the state of the connections decides, which may itself be a failure.
  // Otherwise the services that failed to answer are named instead.
  if (failed.length === 0) return connections;
  return { state: 'failed', names: failed };
}

/** The names of the web services whose targets may have changed, since they don't answer now. */
function findOutdated(
  targets: readonly KZWEB2.VideoPushTarget[],
  asked: readonly AskedDisplays[],
): readonly string[] {
  // Services that were asked and haven't failed, including those still without an outcome, so that
  // no warning appears during the first round.
  const current = asked
    .map(({ service }) => service)
    .filter((service) => VideoPushStore.getOutcome(service) !== 'failed');
  // A target belongs to the service of its first server, and one without servers is left out. If A
  // has answered and B has failed, targets of A, B and B give B twice here and once in the result.
  // A service that is no longer asked counts as outdated as well.
  const services = targets.flatMap(({ servers }) => servers[0]?.service ?? []);
  return uniq(
    services.filter((service) => !current.includes(service)).map((service) => follow(service).name),
  );
}

/**
 * Defined outside the component, like mayPush, so that each render passes the same function on.
 */
const askForTargets = (group: AskedDisplays) => VideoPushActions.retrieveTargets.defer(group);

/**
 * The target travels within the entry, from which drawTarget takes it, so all rows share one
 * drawing function.
 */
const toRow = (target: KZWEB2.VideoPushTarget): TargetRow => ({
  key: `videopush-${getVideoPushTargetKey(target)}`,
  content: drawTarget,
  target,
});

const drawTarget: TargetRow['content'] = ({ target }) => <VideoPushTargetsListItem target={target} />;
