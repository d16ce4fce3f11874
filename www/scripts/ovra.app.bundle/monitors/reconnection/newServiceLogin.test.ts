/*
 * Gives a web service that had no log-in one of its own after its recorders have connected, and
 * checks that the application asks for nothing more than that. One test lets the application start
 * again, the other only pauses and resumes it. Both then enter the user name and password for the
 * web service alone and wait for the recorders to be connected.
 */
import { expect, test } from 'vitest';
import { calmDown } from '../../../../../test/browser/connectedSite';
import { startDemo } from '../../../../../test/browser/demo';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { getStates, pauseAndResume } from '../../../../../test/browser/lostConnections';
import { operator, serverDefaults } from '../../../../../test/browser/operator';
import { startApplication, withServices } from '../../../../../test/browser/startApplication';
import { stopPolls } from '../../../../../test/browser/stopPolls';
import * as KZWEB2 from '../../../api-v2';
import ServiceActions from '../../actions/ServiceActions';
import { getServiceStatus } from '../../stores/aggregators/Service';
import ServiceStore from '../../stores/ServiceStore';
import { ConnectionTypes } from '../../types/ConnectionTypes';
import { ServiceConnectionState } from '../../types/ServiceConnectionState';

const { connected } = ConnectionTypes;

test('a web service that has got a log-in of its own only needs that, and its recorders keep theirs', async () => {
  stopPolls();
  startFakePhone();
  const demo = await startDemo({ recorders: ['northGate', 'northGate'] });
  await demo.setAddresses({ external: 'http://gate.example' });
  const application = await startApplication(withServices({ url: demo.url, serverDefaults }));
  await expect.poll(getStates).toEqual([connected, connected]);
  // The requests of the start have to be over before the demo changes, or some of them would
  // already meet the new log-in.
  await calmDown();

  await demo.setServiceLogin('qdm');
  // Leaves only what is sent after the restart, so that the poll below can't be satisfied by a
  // request of the first start.
  await demo.forgetRequests();
  await application.restart();
  // The user data may only follow once the application has asked the web service about its log-in.
  await expect.poll(() => demo.requests(KZWEB2.urls.auth)).not.toEqual([]);
  await calmDown();
  const { username: authUsername, password: authPassword } = operator;
  for (const service of ServiceStore.getServices())
    ServiceActions.setUserData({ service, userData: { authUsername, authPassword } });
  // Nothing was entered for the recorders, so both can only be connected with the log-ins they had
  // before.
  await expect.poll(getStates).toEqual([connected, connected]);
});

test('a phone that runs on while its web service gets a log-in asks for that', async () => {
  // Renamed because `connected` already stands for the state of a recorder here.
  const { connected: isConnected, requiresAuth } = ServiceConnectionState;
  stopPolls();
  const phone = startFakePhone();
  const demo = await startDemo({ recorders: ['northGate'] });
  await demo.setAddresses({ external: 'http://gate.example' });
  await startApplication(withServices({ url: demo.url, serverDefaults }));
  await expect.poll(getStates).toEqual([connected]);
  await calmDown();
  // A function, since the poll below has to read the store anew at each look.
  const getStatuses = () => ServiceStore.getServices().map(getServiceStatus);
  expect(getStatuses()).toEqual([isConnected]);

  await demo.setServiceLogin('qdm');
  await pauseAndResume({ phone });
  // The application wasn't started again and nobody has entered anything yet: it has found out by
  // itself that a log-in is wanted. Entering the data sooner would hide whether it asks.
  await expect.poll(getStatuses).toEqual([requiresAuth]);
  const { username: authUsername, password: authPassword } = operator;
  for (const service of ServiceStore.getServices())
    ServiceActions.setUserData({ service, userData: { authUsername, authPassword } });
  await expect.poll(getStates).toEqual([connected]);
});
