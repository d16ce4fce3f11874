import type * as KZWEB2 from '../../../api-v2';
import { outdateCalls, watchUse } from '../../actions/outdatedCalls';
import ServiceActions from '../../actions/ServiceActions';
import { getServiceStatus, hasListedServers } from '../../stores/aggregators/Service';
import ServerStore from '../../stores/ServerStore';
import ServiceStore from '../../stores/ServiceStore';
import { AddressTypeTimeout } from '../../types/AddressType';
import { ServiceConnectionState } from '../../types/ServiceConnectionState';
import type { Source } from '../../types/Source';
import { type QueuedItem, SequenceQueueItem } from '../../utils/queue/SequenceQueueItem';
import { createInitStep } from '../../utils/steps/createInitStep';
import { getStoredExternalLogin, lacksExternalLogin } from '../../utils/steps/externalLogin';
import { refreshSession } from '../../utils/steps/ServerInitItems';
import { reconnect } from '../../utils/steps/ServiceInitItems';
import { createServiceSteps } from '../startup/createServiceSteps';
import { followService } from './followService';

/** Milliseconds: a try at the address in use, one at all the others, and a little more. */
const ADDRESS_CHECK_TIMEOUT = 2 * AddressTypeTimeout.external + 1000;

/** A step, and what is asked when its turn has come. */
type PlannedStep = { step: QueuedItem; isWanted(): boolean };

/**
 * The steps of one refresh: first those of every web service in use, then a log-in to every recorder in use.
 *
 * @param round takes back the log-ins that haven't begun. A web service that is being brought up goes on.
 */
export function planRefresh(round: AbortSignal): PlannedStep[] {
  const plans = ServiceStore.getEnabledServices().map((service) => planService(service, round));
  return [...plans.flatMap(({ own }) => own), ...plans.flatMap(({ logins }) => logins)];
}

function planService(service: KZWEB2.Service, round: AbortSignal) {
  const servers = ServerStore.getServersForService(service).filter(ServerStore.isEnabled);
  const isUp = hasListedServers(service);
  const isLost = !isUp && getServiceStatus(service) !== ServiceConnectionState.connecting;
  const own = isLost && ServerStore.checkMinServerEnabled(service.slug) ? startOver(service) : [];
  const needsExternalLogin = isUp && lacksExternalLogin(service);

  let isAddressSafe = false;
  if (isUp || servers.length > 0) {
    const check = createAddressCheck(
      () => followService(service, round),
      () => {
        isAddressSafe = true;
      },
    );
    own.push(plan(service, check, () => !round.aborted));
  }
  const mayLogIn = () => !round.aborted && isAddressSafe;
  // A recorder whose log-in is left out keeps its session and its checks, which start the next refresh in time.
  const mayAsk = () => mayLogIn() && !lacksExternalLogin(service);

  // Not the steps of the start, which leave themselves out once any call of the web service has failed.
  if (needsExternalLogin) {
    const login = getStoredExternalLogin(service);
    const logIn = createInitStep(service, ServiceActions.performExternalAuthLogin, [login]);
    const fetchKey = createInitStep(service, ServiceActions.fetchResourceKey, [service]);
    own.push(plan(service, logIn, mayLogIn), plan(service, fetchKey, mayAsk));
  }
  return { own, logins: servers.map((server) => plan(server, refreshSession(server), mayAsk)) };
}

/** Forgets how earlier attempts have ended, and how those end that are still on their way. */
function startOver(service: KZWEB2.Service): PlannedStep[] {
  outdateCalls(service);
  ServiceActions.forgetCalls(service);
  return createServiceSteps(service, reconnect).map((step) => plan(service, step));
}

/** No step is taken for what the user has switched off or edited since. */
function plan(source: Source, step: QueuedItem, isWanted = () => true): PlannedStep {
  const isStillInUse = watchUse(source);
  return { step, isWanted: () => isStillInUse() && isWanted() };
}

function createAddressCheck(ask: () => Promise<boolean>, onConfirmed: () => void): QueuedItem {
  const check = async () => {
    if (await ask()) onConfirmed();
    else step.failed = true;
    step.complete = true;
  };
  const step: QueuedItem = new SequenceQueueItem(check, [], '', {}, ADDRESS_CHECK_TIMEOUT);
  return step;
}
