/*
 * Checks how the three diagnoses of the web service are read: connectivity, configuration status
 * and recorder status. A table pairs raw replies with the objects expected from them, and one test
 * runs every row through the demo. The remaining tests cover a reply without the essential part
 * and the parameter that forces a new connection attempt.
 */
import { expect, test } from 'vitest';
import { startAdministration } from '../../../../test/browser/administrator';
import { answerOf } from '../../../../test/browser/answerOf';
import * as KZWEB2 from '..';

const { ResponseStatus, relayErrors, urls } = KZWEB2;

/**
 * Called without arguments, it gives the network expected from a reply that names no addresses.
 */
const network = (addresses: KZWEB2.ServiceIPAddress[] = [], external = '') =>
  new KZWEB2.ServiceNetworkConfig(addresses, new KZWEB2.ServiceIPAddress(external));

type Diagnosis = 'checkConnectivity' | 'getConfigStatus' | 'getServerStatus';

/**
 * The rows mix full and sparse replies. Ports not named under `connectivity` count as closed, and
 * an unreadable date such as "yesterday" becomes null. Recorders that connect by themselves are
 * listed after the others, even though the reply has them first, and for them `connected` decides,
 * not `reachable`.
 */
const cases: { call: Diagnosis; path: string; reply: object; results: unknown[] }[] = [
  {
    call: 'checkConnectivity',
    path: urls.serviceConnectivityStatus,
    reply: {
      internalIp: [{ address: '10.0.0.4', mac: '00-16' }, { address: '::1' }],
      externalIp: '203.0.113.7',
      relay: { address: 'depot.relay.test' },
      connectivity: { outbound: true, https: true, wss: true },
      lastUpdated: '2024-03-05T07:08:09Z',
    },
    results: [
      new KZWEB2.ServiceConnectivity(
        network(
          [new KZWEB2.ServiceIPAddress('10.0.0.4', '00-16'), new KZWEB2.ServiceIPAddress('::1')],
          '203.0.113.7',
        ),
        true,
        false,
        true,
        false,
        true,
        new KZWEB2.ServiceRelayInfo(relayErrors.none, 'depot.relay.test'),
      ),
      new Date('2024-03-05T07:08:09Z'),
    ],
  },
  {
    call: 'checkConnectivity',
    path: urls.serviceConnectivityStatus,
    reply: { connectivity: {}, relay: null, lastUpdated: 'yesterday' },
    results: [new KZWEB2.ServiceConnectivity(network()), null],
  },
  {
    call: 'getConfigStatus',
    path: urls.serviceConfigStatus,
    reply: { ssl: { http: true, ws: false }, pushNotifications: { certificates: true }, updates: true },
    results: [
      new KZWEB2.ServiceConfigStatus(
        new KZWEB2.ServiceSSLStatus(true, false),
        new KZWEB2.ServicePushNotificationStatus(true),
        new KZWEB2.ServiceUpdatesStatus(true),
      ),
    ],
  },
  {
    call: 'getServerStatus',
    path: urls.serviceServerStatus,
    reply: {
      remoteServers: [{ id: 1, connected: true, reachable: false }],
      servers: [{ id: 7, reachable: true, poweruser: true }, { id: 3 }],
    },
    results: [
      [
        new KZWEB2.ServerConfigStatus(7, true, false, true),
        new KZWEB2.ServerConfigStatus(3),
        new KZWEB2.ServerConfigStatus(1, true, false, false, true),
      ],
    ],
  },
  { call: 'getServerStatus', path: urls.serviceServerStatus, reply: {}, results: [[]] },
];

test.each(cases)('$call reads $reply', async ({ call, path, reply, results }) => {
  const { demo, config } = await startAdministration();
  await demo.answer(path, { body: { success: true, ...reply } });
  expect(await answerOf((callback) => config.status[call](callback))).toEqual([
    new ResponseStatus(true),
    ...results,
  ]);
});

test('a reply without a word on the ports is no diagnosis', async () => {
  const { demo, config } = await startAdministration();
  // The reply claims success but lacks `connectivity`, so it must be turned into a failure. An
  // empty `connectivity` object, as in the table, is enough to be accepted.
  await demo.answer(urls.serviceConnectivityStatus, { body: { success: true, internalIp: [] } });
  expect(await answerOf((callback) => config.status.checkConnectivity(callback))).toEqual([
    new ResponseStatus(false, 'An error occurred.'),
  ]);
});

test('the web service tries its connections anew only where that is wanted for certain', async () => {
  const { demo, config } = await startAdministration();
  // Only the exact value `true` may force a new attempt; the 1 stands for values that are merely
  // truthy.
  for (const force of [undefined, 1, true]) {
    // Lets the number through, which the declared parameter type would not allow in a direct call.
    const [status, connectivity] = await answerOf((callback) =>
      Reflect.apply(config.status.checkConnectivity, config.status, [callback, force]),
    );
    expect(status).toEqual(new ResponseStatus(true));
    expect(connectivity).toMatchObject({ outbound: true, http: true, https: false });
  }
  const requests = await demo.requests(urls.serviceConnectivityStatus);
  // The first query field is left out of the comparison. What remains is empty for the first two
  // calls and holds `force` for the third.
  expect(requests.map(({ query }) => query.slice(1))).toEqual([[], [], [['force', 'true']]]);
});
