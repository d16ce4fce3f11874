import { intersection, pickBy } from 'es-toolkit';
import type * as KZWEB2 from '../../../api-v2';
import ServerActions from '../../actions/ServerActions';
import StartupActions from '../../actions/StartupActions';
import APIFetchStore from '../../stores/APIFetchStore';
import ServerStore from '../../stores/ServerStore';
import { APIFetchState, type APIFetchStateType } from '../../types/APIFetchState';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { SequenceProcessingQueue } from '../../utils/queue/SequenceProcessingQueue';
import { SequenceQueueItem } from '../../utils/queue/SequenceQueueItem';
import * as ServerInitItems from '../../utils/steps/ServerInitItems';
import { runSteps } from './runSteps';

/** Logs in to a recorder and fetches what it holds. The returned function ends that, and logs out. */
export function bringUpServer(server: KZWEB2.Server): () => void {
  const queue = new SequenceProcessingQueue();
  queue.enqueue([ServerInitItems.establishSession(server), ...createFetches(server)]);

  const onQueueComplete = () => {
    queue.removeListener(listener);
    StartupActions.serverStartupComplete.defer(server);
  };
  const listener = { onQueueComplete };
  queue.addListener(listener);

  // Without a log-in the fetches are left out, and in a dead spot they fail. The next log-in makes up for both.
  let wasLoggedIn = isLoggedIn(server);
  // A call that was on its way through the dead spot may fail only after that log-in.
  let stragglers: readonly string[] = [];
  const stop = runSteps(queue, server, () => {
    const hasJustLoggedIn = !wasLoggedIn && isLoggedIn(server);
    wasLoggedIn = isLoggedIn(server);
    const hasLostStraggler = intersection(stragglers, getCalls(server, APIFetchState.error)).length > 0;
    const underWay = getCalls(server, APIFetchState.started);
    stragglers = hasJustLoggedIn ? underWay : intersection(stragglers, underWay);

    if (hasLostStraggler) queue.enqueue([forgetFailures(server)]);
    if (hasJustLoggedIn || hasLostStraggler) queue.enqueue(createFetches(server));
  });

  return () => {
    stop();
    const { type = ServerLoginTypes.none } = ServerStore.getLoginInfo(server) ?? {};
    ServerActions.performLogout.defer(server, type);
  };
}

const isLoggedIn = (server: KZWEB2.Server) =>
  APIFetchStore.getAPIFetchState(server, ServerActions.performLogin) === APIFetchState.success;

const getCalls = (server: KZWEB2.Server, state: APIFetchStateType) =>
  Object.keys(pickBy(APIFetchStore.getAPIFetchStates(server) ?? {}, (reached) => reached === state));

/** Not that of a log-in, which tells the user what is wrong. */
const forgetFailures = (server: KZWEB2.Server) =>
  SequenceQueueItem.fromSynchronous(() => isLoggedIn(server) && ServerActions.forgetFailures(server));

const createFetches = (server: KZWEB2.Server) =>
  [
    ServerInitItems.getCameras,
    ServerInitItems.getAudioDevices,
    ServerInitItems.getLostResourceKey,
    ServerInitItems.getViews,
    ServerInitItems.getTours,
    ServerInitItems.getProfiles,
    ServerInitItems.getGroups,
    ServerInitItems.getSoftTriggers,
    ServerInitItems.getSecurityIntegrationsDevices,
    ServerInitItems.getAnalyticRules,
    ServerInitItems.getArchiveTargets,
    ServerInitItems.fetchCases,
  ].map((createStep) => createStep(server));
