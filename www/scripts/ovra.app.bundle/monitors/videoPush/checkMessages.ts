import type * as KZWEB2 from '../../../api-v2';
import { isRefusal } from '../../../api-v2/request/answers';
import { watchUse } from '../../actions/outdatedCalls';
import ServerActions from '../../actions/ServerActions';
import TourActions from '../../actions/TourActions';
import ViewActions from '../../actions/ViewActions';
import { runLater } from '../../libs/flux/runLater';
import APIFetchStore from '../../stores/APIFetchStore';
import { getConnectedServers } from '../../stores/aggregators/Server';
import ServerStore from '../../stores/ServerStore';
import StartupStore from '../../stores/StartupStore';
import VideoPushStore from '../../stores/VideoPushStore';
import { APIFetchState } from '../../types/APIFetchState';
import { getServiceKey } from '../../types/StoreUtils';
import { checkSessions } from '../../utils/checkSessions';
import { type ServiceServers, serviceMapServers } from '../../utils/serviceMapServers';
import { carryOut } from './carryOut';
import { checkRegistrations, registerAnew } from './registrations';

/** The web services that have yet to answer. One that hasn't by the next check is `late`. */
const asked = new Map<KZWEB2.Service, 'inTime' | 'late'>();

/** How many checks a recorder that doesn't answer holds up: all that is sent by way of its neighbours waits for it. */
const PATIENCE = 2;

/** How many checks in a row each web service has missed for that. */
const missed = new WeakMap<KZWEB2.Service, number>();

/** Fetches what others have sent to this device. A web service hands out each message once, so none may come too early. */
export function checkMessages(): void {
  if (!StartupStore.isComplete()) return;
  checkRegistrations(); // a phone may say late that it is a tablet, and no store hears of that
  for (const group of serviceMapServers(getConnectedServers())) {
    if (asked.get(group.service) === 'inTime') {
      asked.set(group.service, 'late');
      checkSessions(group.servers);
    } else if (isDue(group)) check(group);
  }
}

function check({ service, servers }: ServiceServers): void {
  asked.set(service, 'inTime');
  const isStillInUse = watchUse(service);
  const take = (status: KZWEB2.ResponseStatus, messages: KZWEB2.VideoPushMessage[] = []) => {
    asked.delete(service);
    const isWanted = () => isStillInUse() && VideoPushStore.getReceivingEnabled();
    runLater(() => {
      if (!isWanted()) return;
      if (status.success) carryOut(messages, isWanted);
      else if (isRefusal(status)) registerAnew(service); // it may have been started again
    });
  };
  service.videoPush.checkMessages(take, servers, getKnownRecorders(service));
}

/**
 * Those that a message may name, also while they are away: what it names of them has its place until they are back. Where the user
 * has several entries for one web service, any of them may get the message, and each recorder counts that is in use for one of them.
 */
function getKnownRecorders(service: KZWEB2.Service): readonly KZWEB2.Server[] {
  const listed = ServerStore.getServersForService(service);
  const isListedHere = ({ id, macAddress }: KZWEB2.Server) =>
    Boolean(macAddress) && listed.some((server) => server.id === id && server.macAddress === macAddress);
  return [...listed.filter(ServerStore.isEnabled), ...ServerStore.getEnabledServers().filter(isListedHere)];
}

/** Whether a web service knows this device, and has told all that a message may name or missed checks enough for it. */
function isDue({ service }: ServiceServers): boolean {
  if (asked.has(service) || service.videoPush.id === '') return false;
  const isComplete = ServerStore.getEnabledServers()
    .filter((server) => getServiceKey(server.service) === getServiceKey(service))
    .every(hasAnswered);
  const count = isComplete ? 0 : (missed.get(service) ?? 0) + 1;
  missed.set(service, count);
  return count === 0 || count > PATIENCE;
}

const CALLS = [
  ServerActions.performLogin,
  ServerActions.fetchCameras,
  ViewActions.fetchViews,
  TourActions.fetchTours,
];

const hasAnswered = (server: KZWEB2.Server) =>
  StartupStore.getCompletedServers().includes(server) &&
  !CALLS.some((call) => APIFetchStore.getAPIFetchState(server, call) === APIFetchState.started);
