/*
 * Plays sequences of actions against the stores and checks which state a recorder or a web service
 * is then said to be in. `listRecorder` sets up the same starting point for each row, the row's
 * events run in their order, and the status is read at the end. The lists of connected recorders
 * and services are checked along with it, so that they can't drift apart from the status. Both
 * tables depend on the order of events, since a later one may hide or keep what an earlier one has
 * caused.
 */
import { beforeEach, expect, test } from 'vitest';
import * as KZWEB2 from '../../../api-v2';
import { noteRefusal } from '../../../api-v2/request/answers';
import ApplicationActions from '../../actions/ApplicationActions';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import { ConnectionText } from '../../types/ConnectionTypes';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { createService } from '../service/createService';
import { getConnectedServers, getServerStatus } from './Server';
import { getConnectedServices, getServiceStatus } from './Service';

const { none, explicit } = ServerLoginTypes;

/** A web service with one recorder that is open to all, and switched off. */
function listRecorder() {
  // The password is left empty, which is what makes a service with a log-in of its own end up as
  // "requiresAuth" below.
  const auth = { enabled: true, username: 'kim', password: '' };
  const added = createService({ slug: 'k3', url: 'http://gate.example', protocol: 'http', auth });
  const gate = new KZWEB2.Server(added.service, 'Gate', '1', false);
  ServiceActions.addService(added);
  ServiceActions.fetchServersSuccess(added.service, [gate]);
  // Switched off at the end, so each row has to switch the recorder on itself if it needs that.
  ServerActions.disableServer(gate);
  return { service: added.service, gate };
}

beforeEach(() => ApplicationActions.resetAllData());

const { performLoginSuccess, performLoginError, fetchCamerasError } = ServerActions;
const isOn = (gate: KZWEB2.Server) => ServerActions.enableServer(gate);
const isIn = (gate: KZWEB2.Server) => performLoginSuccess(gate, none);
/**
 * A failure without any details; it is expected to be shown as an internal server error.
 */
const hasFailed = (gate: KZWEB2.Server) => performLoginError(gate, explicit, new KZWEB2.ResponseStatus());
/**
 * Unlike `hasFailed`, the status carries a reason and goes through `noteRefusal` first, which
 * makes it count as a refused log-in.
 */
const isRefused = (gate: KZWEB2.Server) => {
  const { invalidCredentials } = KZWEB2.serverLoginError;
  performLoginError(gate, explicit, noteRefusal(new KZWEB2.ResponseStatus(false, '', invalidCredentials)));
};
const lacksPassword = (server: KZWEB2.Server) =>
  ServerActions.updateServerSettings({ server, username: 'kim', password: '', loginType: explicit });
/**
 * Set on the recorder itself and not by an action, so no store is told of it.
 */
const isLocked = (gate: KZWEB2.Server) => {
  gate.loginRequired = true;
};

// A locked recorder asks for a log-in only once it is on, whereas saving settings without a
// password asks for it without `isOn`. Errors after the log-in leave the recorder connected, and
// fetching the cameras again doesn't clear the error before an answer has come.
test.each([
  { text: 'Disabled', events: [] },
  { text: 'Disabled', events: [isLocked] },
  { text: 'Login Required', events: [lacksPassword] },
  { text: 'Login Required', events: [isLocked, isOn] },
  { text: 'Connecting', events: [isOn] },
  { text: 'Logging In', events: [isOn, (gate: KZWEB2.Server) => ServerActions.performLogin(gate, none)] },
  { text: 'Connected', events: [isOn, isIn], isConnected: true },
  { text: 'Connected (with errors)', events: [isOn, isIn, fetchCamerasError], isConnected: true },
  {
    text: 'Connected (with errors)',
    events: [isOn, isIn, fetchCamerasError, (gate: KZWEB2.Server) => ServerActions.fetchCameras(gate)],
    isConnected: true,
  },
  { text: 'Login Failed (Invalid Credentials)', events: [isOn, isRefused] },
  { text: 'Login Failed (Internal Server Error)', events: [isOn, hasFailed] },
])('a recorder is shown as "$text"', ({ text, events, isConnected = false }) => {
  const { gate } = listRecorder();
  for (const event of events) event(gate);
  expect(ConnectionText[getServerStatus(gate)]).toBe(text);
  // "Connected (with errors)" counts as connected too, so a recorder with a failed list must not
  // vanish from here.
  expect(getConnectedServers()).toEqual(isConnected ? [gate] : []);
});

const { fetchServersSuccess, fetchAddressesError, fetchResourceKeyError } = ServiceActions;

// A failed resource key is harmless, so the service goes on connecting, but failed addresses are
// an error. Once the servers are listed, even as an empty list, that same failure no longer
// counts. An error is also reported before a missing log-in.
test.each([
  { state: 'connecting', events: [] },
  { state: 'connecting', events: [fetchResourceKeyError] },
  { state: 'error', events: [fetchAddressesError] },
  {
    state: 'connected',
    events: [(service: KZWEB2.Service) => fetchServersSuccess(service, []), fetchAddressesError],
  },
  { state: 'disabled', events: [ServiceActions.disableService] },
  { state: 'requiresAuth', authType: KZWEB2.serviceAuthTypes.qdm, events: [] },
  { state: 'error', authType: KZWEB2.serviceAuthTypes.qdm, events: [fetchAddressesError] },
])('a web service is $state', ({ state, authType = KZWEB2.serviceAuthTypes.none, events }) => {
  const { service } = listRecorder();
  // `listRecorder` has already reported the servers as fetched, which would make every row start
  // as connected.
  ServiceActions.enableService(service); // begins anew
  // Changed after enabling, as `getServiceStatus` reads the type from the service at each call.
  service.auth.type = authType;
  for (const event of events) event(service);
  expect(getServiceStatus(service)).toBe(state);
  expect(getConnectedServices()).toEqual(state === 'connected' ? [service] : []);
});
