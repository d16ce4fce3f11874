import { expect, test } from 'vitest';
import { answerOf } from '../../../../test/browser/answerOf';
import { startDemo } from '../../../../test/browser/demo';
import { startFakePhone } from '../../../../test/browser/fakePhone';
import { nextAction } from '../../../../test/browser/nextAction';
import * as KZWEB2 from '../../api-v2';
import type { ActionReference } from '../libs/appFlux';
import { findWebService } from '../libs/connection/findWebService';
import APIFetchStore from '../stores/APIFetchStore';
import { createService as createAddedService } from '../stores/service/createService';
import '../stores/ServiceStore'; // holds the web services that a reset forgets
import { AddressType } from '../types/AddressType';
import { APIFetchState } from '../types/APIFetchState';
import ApplicationActions from './ApplicationActions';
import { hasRefusedLogin } from './refusedLogins';
import ServiceActions from './ServiceActions';

const { urls } = KZWEB2;

async function startService() {
  const demo = await startDemo({ anyOrigin: true });
  return { demo, service: createService(demo.url) };
}

function createService(url: string) {
  const service = new KZWEB2.Service(url);
  service.slug = 'k3x9q2';
  service.ignoreXss = true;
  return service;
}

/** Each call that tells its outcome in the usual way, and the path that it asks. */
const CALLS: {
  call: ActionReference<unknown, `${string}.${string}`>;
  begin: (service: KZWEB2.Service) => void;
  path: string;
}[] = [
  { call: ServiceActions.fetchAddresses, begin: ServiceActions.fetchAddresses, path: urls.addresses },
  {
    call: ServiceActions.fetchExternalAuthType,
    begin: ServiceActions.fetchExternalAuthType,
    path: urls.auth,
  },
  { call: ServiceActions.fetchResourceKey, begin: ServiceActions.fetchResourceKey, path: urls.resourceKey },
  {
    call: ServiceActions.fetchFCMCapability,
    begin: ServiceActions.fetchFCMCapability,
    path: urls.serviceInfo,
  },
  { call: ServiceActions.fetchServers, begin: ServiceActions.fetchServers, path: urls.getServerList },
  {
    call: ServiceActions.performExternalAuthLogin,
    begin: (service) =>
      ServiceActions.performExternalAuthLogin({ service, username: 'operator', password: 'pä ss&1' }),
    path: urls.auth,
  },
  {
    call: ServiceActions.performExternalAuthLogout,
    begin(service) {
      service.auth.token = 'T-1';
      ServiceActions.performExternalAuthLogout(service);
    },
    path: urls.authLogout,
  },
];

test.each(CALLS)('$call.id tells that no answer came, and the answer', async ({ call, begin, path }) => {
  const { demo, service } = await startService();
  const state = () => APIFetchStore.getAPIFetchState(service, call);
  await demo.answer(path, { fault: 'drop' });
  begin(service);
  expect(state()).toBe(APIFetchState.started);
  await expect.poll(state).toBe(APIFetchState.error);
  await demo.release(path);
  begin(service);
  await expect.poll(state).toBe(APIFetchState.success);
});

test.each(['http://', 'not an address', 'http://ann:secret@127.0.0.1:1', `x${'.x'.repeat(5000)}`])(
  'every call to what is no address fails, and nothing breaks (case %#)',
  async (entered) => {
    const service = createService(entered);
    ServiceActions.enableService(service);
    for (const { begin } of CALLS) begin(service);
    const states = CALLS.map(({ call }) => [call.id, APIFetchState.error]);
    await expect.poll(() => APIFetchStore.getAPIFetchStates(service)).toEqual(Object.fromEntries(states));
  },
);

test.each([
  {
    capabilities: { pushnotifications_fcm: true },
    outcome: ServiceActions.fetchFCMCapabilitySuccess,
    capable: true,
  },
  {
    capabilities: { pushnotifications_fcm: 'yes' },
    outcome: ServiceActions.fetchFCMCapabilitySuccess,
    capable: false,
  },
  // It may have just started.
  { capabilities: undefined, outcome: ServiceActions.fetchFCMCapabilityError, capable: undefined },
])('a web service that names $capabilities delivers push notifications: $capable', async (given) => {
  const { demo, service } = await startService();
  await demo.answer(urls.serviceInfo, { body: { success: true, capabilities: given.capabilities } });
  const told = nextAction(ServiceActions.fetchFCMCapabilitySuccess, ServiceActions.fetchFCMCapabilityError);
  ServiceActions.fetchFCMCapability(service);
  const { id, payload } = await told;
  expect([id, (payload as { capable?: boolean }).capable]).toEqual([given.outcome.id, given.capable]);
});

test.each([
  { status: 200, canDirectRequest: true },
  { status: 404, canDirectRequest: false },
])('an update page that answers with status $status can be opened: $canDirectRequest', async (given) => {
  const { demo, service } = await startService();
  await demo.answer(urls.service, { status: given.status });
  const told = nextAction(ServiceActions.canUpdateDirectRequestDetermined);
  ServiceActions.determineCanUpdateDirectRequest(service);
  expect(await told).toMatchObject({ payload: { service, canDirectRequest: given.canDirectRequest } });
});

test.each([
  { title: 'disabled', end: ServiceActions.disableService },
  { title: 'forgotten', end: () => ApplicationActions.resetAllData() },
])('what a web service tells after it was $title is not heard', async ({ end }) => {
  const demo = await startDemo({ anyOrigin: true });
  const add = () => {
    const added = createAddedService({ slug: 'k3x9q2', url: demo.url, protocol: 'http' });
    ServiceActions.addService(added);
    return added.service;
  };
  const service = add();
  await demo.hold(urls.getServerList);
  ServiceActions.fetchServers(service);
  await expect.poll(() => demo.requests(urls.getServerList)).toHaveLength(1);

  end(service);
  const again = add();
  await demo.release(urls.getServerList);
  const fetched = nextAction(ServiceActions.fetchAddressesSuccess);
  ServiceActions.fetchAddresses(again);
  await fetched;
  expect(APIFetchStore.getAPIFetchState(again, ServiceActions.fetchServers)).toBe(undefined);
});

const endings = {
  disabled: (service: KZWEB2.Service) => ServiceActions.disableService(service),
  deleted: (service: KZWEB2.Service) => ServiceActions.deleteService(service),
  changed: (service: KZWEB2.Service) => ServiceActions.setUserData({ service, userData: { name: 'Depot' } }),
};

test.each(['disabled', 'deleted', 'changed'] as const)(
  'a phone logs out of a web service that is %s, a browser does not',
  async (ending) => {
    const { demo, service } = await startService();
    service.auth.token = 'T-1';

    const end = async () => void endings[ending](service);
    await end();
    expect(service.auth.isAuthenticated()).toBe(true);
    startFakePhone();
    await end();

    expect(service.auth.isAuthenticated()).toBe(false);
    await expect.poll(() => demo.requests(urls.authLogout)).toHaveLength(1);
  },
);

test('whoever has entered no log-in to a web service is refused, and none is sent', async () => {
  const { demo, service } = await startService();
  const refused = nextAction(ServiceActions.performExternalAuthLoginError);
  ServiceActions.performExternalAuthLogin({ service, username: '', password: '' });
  await refused;
  expect(hasRefusedLogin(service)).toBe(true);
  expect((await demo.requests(urls.auth)).filter(({ method }) => method === 'POST')).toEqual([]);
});

test('the log-in to a web service goes along, though its version was not to be had at first', async () => {
  const demo = await startDemo({ anyOrigin: true, serviceLogin: 'qdm' });
  const service = createService(demo.url);
  await demo.answer(urls.version, { status: 404 });
  await answerOf((callback) => service.version(callback));
  await demo.release(urls.version);

  const found = await findWebService({ first: [{ address: service.url(), type: AddressType.external }] });
  if (found.state !== 'found') throw new Error('The web service was not found.');
  ServiceActions.setVersion(service, found.currentVersion, found.latestVersion);
  await answerOf((callback) => service.auth.getType(callback));
  await answerOf((callback) => service.auth.authenticate(callback, 'operator', 'pä ss&1'));
  const listed = nextAction(ServiceActions.fetchServersSuccess, ServiceActions.fetchServersError);
  ServiceActions.fetchServers(service);
  expect((await listed).id).toBe(ServiceActions.fetchServersSuccess.id);
});
