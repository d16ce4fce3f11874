import { joinStates } from '@brinmoor/chain';
import type * as KZWEB2 from '../../../api-v2';
import ServerActions from '../../actions/ServerActions';
import StartupActions from '../../actions/StartupActions';
import { runLater } from '../../libs/flux/runLater';
import { getServerStatus, isLoggedIn } from '../../stores/aggregators/Server';
import { getServiceStatus } from '../../stores/aggregators/Service';
import ServerStore from '../../stores/ServerStore';
import StartupStore from '../../stores/StartupStore';
import { ConnectionText, ConnectionTypes } from '../../types/ConnectionTypes';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { ServiceConnectionState } from '../../types/ServiceConnectionState';
import { isAskable } from '../../utils/isAskable';
import { SequenceProcessingQueue } from '../../utils/queue/SequenceProcessingQueue';
import { repeat } from '../../utils/repeat';
import { alertAbout } from '../../utils/steps/createInitStep';
import * as ServerInitItems from '../../utils/steps/ServerInitItems';
import { runSteps } from './runSteps';

/**
 * Logs in to a recorder and fetches what it holds, again and again where that fails. The returned function ends that, and
 * logs out.
 */
export function bringUpServer(server: KZWEB2.Server): () => void {
  // Its log-in is left out, and so no step would tell.
  const { loginRequired } = ConnectionTypes;
  if (!StartupStore.isOver() && getServerStatus(server) === loginRequired)
    alertAbout(server, KZ._(ConnectionText[loginRequired]), ServerActions.performLogin);

  const queue = new SequenceProcessingQueue();
  const links = createLinks(server); // they tell what is missing, and others do the work
  const repetition = repeat(
    server,
    () => {
      if (!queue.empty()) return 'asking';
      const isOpen =
        getServiceStatus(server.service) === ServiceConnectionState.connected && isAskable(server);
      return isOpen ? joinStates(links.map((link) => link.getState())) : 'notAsked';
    },
    () => {
      queue.enqueue(createLinks(server).map((link) => link.lookForLost()));
      runLater(queue.loop);
    },
  );
  queue.enqueue(createLinks(server));

  const onFirstComplete = () => {
    queue.removeListener(firstListener);
    StartupActions.serverStartupComplete.defer(server);
  };
  const firstListener = { onQueueComplete: onFirstComplete };
  queue.addListener(firstListener);
  queue.addListener({ onQueueComplete: () => repetition.follow() });

  // Without a log-in the fetches are left out, and in a dead spot they fail. The next log-in makes up for both.
  let wasLoggedIn = isLoggedIn(server);
  const stop = runSteps(queue, server, () => {
    const hasJustLoggedIn = !wasLoggedIn && isLoggedIn(server);
    wasLoggedIn = isLoggedIn(server);
    if (hasJustLoggedIn) queue.enqueue(createLinks(server));
    repetition.follow();
  });

  return () => {
    repetition.stop();
    stop();
    const { type = ServerLoginTypes.none } = ServerStore.getLoginInfo(server) ?? {};
    ServerActions.performLogout.defer(server, type);
  };
}

const createLinks = (server: KZWEB2.Server) =>
  [
    ServerInitItems.establishSession,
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
