import { expect, onTestFinished, test, vi } from 'vitest';
import { acceptAnyCertificate } from '../../../../test/browser/acceptAnyCertificate';
import { answerOf } from '../../../../test/browser/answerOf';
import { startDemo } from '../../../../test/browser/demo';
import { startFakePhone } from '../../../../test/browser/fakePhone';
import { nextAction } from '../../../../test/browser/nextAction';
import * as KZWEB2 from '../../api-v2';
import type { ActionReference } from '../libs/appFlux';
import APIFetchStore from '../stores/APIFetchStore';
import { createService as createAddedService } from '../stores/service/createService';
import '../stores/ServiceStore'; // holds the web services that a reset forgets
import { AddressType } from '../types/AddressType';
import { APIFetchState } from '../types/APIFetchState';
import ApplicationActions from './ApplicationActions';
import ServiceActions, { type FetchedVersion } from './ServiceActions';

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

test.each([
  { speaks: 'https', entered: 'http', phone: 'iOS', chosen: 'https' },
  { speaks: 'http', entered: 'https', phone: 'iOS', chosen: undefined },
  { speaks: 'http', entered: 'http', phone: 'Android', chosen: 'http' },
  { speaks: 'https', entered: 'http', phone: 'Android', chosen: undefined },
  { speaks: 'https', entered: 'https', phone: 'Android', chosen: 'https' },
  { speaks: 'http', entered: 'https', phone: 'Android', chosen: undefined },
] as const)(
  'entered with $entered on $phone, a web service that speaks $speaks gets $chosen',
  async (given) => {
    await acceptAnyCertificate();
    startFakePhone({ device: { platform: given.phone } });
    const demo = await startDemo({ anyOrigin: true, protocol: given.speaks });
    const address = (protocol: string) => demo.url.replace(/^https?/, protocol);
    const service = createService(address(given.entered));

    const { performProtocolSelectionSuccess, performProtocolSelectionError } = ServiceActions;
    const answered = nextAction(performProtocolSelectionSuccess, performProtocolSelectionError);
    ServiceActions.performProtocolSelection(service, service.url());

    expect(await answered).toEqual(
      given.chosen
        ? { id: performProtocolSelectionSuccess.id, payload: { service, url: address(given.chosen) } }
        : { id: performProtocolSelectionError.id, payload: service },
    );
  },
);

test.each([
  {
    entered: 'gate.example',
    inUse: 'http://gate.example/',
    asked: ['https://gate.example/', 'http://gate.example/'],
  },
  {
    entered: 'gate.example:80',
    inUse: 'http://gate.example:80/',
    asked: ['https://gate.example:80/', 'http://gate.example:80/'],
  },
  {
    entered: 'gate.example:443/vms',
    inUse: 'https://gate.example/vms/',
    asked: ['https://gate.example:443/vms/', 'http://gate.example:443/vms/'],
  },
  {
    entered: 'http://gate.example',
    inUse: 'http://10.0.0.4:81/',
    asked: ['https://10.0.0.4:81/', 'http://10.0.0.4:81/'],
  },
  {
    entered: 'HTTPS://gate.example:80',
    inUse: 'https://gate.example:80/',
    asked: ['https://gate.example:80/'],
  },
])(
  'entered as $entered and used at $inUse, a web service is looked for at $asked',
  async ({ entered, inUse, asked }) => {
    // No demo web service may take the ports that matter here.
    const silence = vi.spyOn(window, 'fetch').mockRejectedValue(new TypeError('no reply'));
    onTestFinished(() => silence.mockRestore());
    const failed = nextAction(ServiceActions.performProtocolSelectionError);
    ServiceActions.performProtocolSelection(createService(inUse), entered);
    await failed;
    expect(silence.mock.calls.map(([url]) => url)).toEqual(asked);
  },
);

test.each([
  { title: 'the oldest', reply: { version: '7.6.0.0' }, current: '7.6.0.0', latest: '0.0.0.0' },
  {
    title: 'a new one that knows a newer one',
    reply: { version: '20.03.100.0', availableVersion: '24.09.1.0' },
    current: '20.03.100.0',
    latest: '24.09.1.0',
  },
  {
    title: 'no latest one',
    reply: { version: '24.09.1.0', availableVersion: 'soon' },
    current: '24.09.1.0',
    latest: '0.0.0.0',
  },
])('the version of a web service is read: $title', async ({ reply, current, latest }) => {
  const { demo, service } = await startService();
  await demo.answer(urls.version, { body: reply });
  const answered = nextAction(ServiceActions.fetchVersionSuccess, ServiceActions.fetchVersionError);
  ServiceActions.fetchVersion(service);
  const { payload } = await answered;
  const { currentVersion, latestVersion } = payload as FetchedVersion;
  expect([`${currentVersion}`, `${latestVersion}`]).toEqual([current, latest]);
});

test.each([
  { answer: { body: { version: '7.5.9.9' } }, isTooOld: true },
  { answer: { body: '24.09.1.0' }, isTooOld: false },
  { answer: { body: { version: '24.9.1' } }, isTooOld: false },
  { answer: { body: null }, isTooOld: false },
  { answer: { status: 500, body: { version: '24.09.1.0' } }, isTooOld: false },
])(
  'the version reply $answer is a failure, of the whole web service: $isTooOld',
  async ({ answer, isTooOld }) => {
    const { demo, service } = await startService();
    await demo.answer(urls.version, answer);
    const { performProtocolSelectionError, fetchVersionSuccess, fetchVersionError } = ServiceActions;
    const first = nextAction(performProtocolSelectionError, fetchVersionSuccess, fetchVersionError);
    const last = nextAction(fetchVersionSuccess, fetchVersionError);
    ServiceActions.fetchVersion(service);
    const { id } = isTooOld ? performProtocolSelectionError : fetchVersionError;
    expect(await first).toEqual({ id, payload: service });
    expect(await last).toEqual({ id: fetchVersionError.id, payload: service });
  },
);

const { external, internal } = AddressType;

/** Two web services at which the same one might be reached; the first keeps its visitors waiting. */
async function startTwo() {
  const [slow, quick] = [await startDemo({ anyOrigin: true }), await startDemo({ anyOrigin: true })];
  await slow.hold(urls.version);
  const addresses = [
    { address: slow.url, type: external },
    { address: quick.url, type: internal },
  ];
  return { slow, quick, service: createService(slow.url), addresses };
}

test('the best address is the first that answers, however long that takes', async () => {
  const { slow, quick, service, addresses } = await startTwo();
  const chosen = nextAction(ServiceActions.performBestAddressSelectionSuccess);
  ServiceActions.performBestAddressSelection({ service, addresses });
  await expect.poll(() => quick.requests(urls.version)).toHaveLength(1);
  await expect.poll(() => slow.requests(urls.version)).toHaveLength(1);
  await slow.release(urls.version);
  expect(await chosen).toMatchObject({ payload: { service, address: slow.url, type: external } });
});

test('the likely address is the one that answers first, and nobody waits for the others', async () => {
  const { slow, quick, service, addresses } = await startTwo();
  const chosen = nextAction(ServiceActions.performLikelyAddressSelectionSuccess);
  ServiceActions.performLikelyAddressSelection({ service, addresses });
  expect(await chosen).toMatchObject({ payload: { service, address: quick.url, type: internal } });
  await expect.poll(() => slow.requests(urls.version)).toMatchObject([{ isGivenUp: true }]);
});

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
  { call: ServiceActions.fetchVersion, begin: ServiceActions.fetchVersion, path: urls.version },
  {
    call: ServiceActions.performProtocolSelection,
    begin: (service) => ServiceActions.performProtocolSelection(service, service.url()),
    path: '',
  },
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
  {
    call: ServiceActions.performBestAddressSelection,
    begin: (service) =>
      ServiceActions.performBestAddressSelection({
        service,
        addresses: [{ address: service.url(), type: internal }],
      }),
    path: urls.version,
  },
  {
    call: ServiceActions.performLikelyAddressSelection,
    begin: (service) =>
      ServiceActions.performLikelyAddressSelection({
        service,
        addresses: [{ address: service.url(), type: internal }],
      }),
    path: urls.version,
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

test('a selection over an empty list fails at once', async () => {
  const service = createService('http://gate.example');
  const failed = nextAction(ServiceActions.performBestAddressSelectionError);
  ServiceActions.performBestAddressSelection({ service, addresses: [] });
  expect(await failed).toMatchObject({ payload: service });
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

test('the log-in to a web service goes along, though its version was not to be had at first', async () => {
  const demo = await startDemo({ anyOrigin: true, serviceLogin: 'qdm' });
  const service = createService(demo.url);
  await demo.answer(urls.version, { status: 404 });
  await answerOf((callback) => service.version(callback));
  await demo.release(urls.version);

  const told = nextAction(ServiceActions.fetchVersionSuccess);
  ServiceActions.fetchVersion(service);
  await told;
  await answerOf((callback) => service.auth.getType(callback));
  await answerOf((callback) => service.auth.authenticate(callback, 'operator', 'pä ss&1'));
  const listed = nextAction(ServiceActions.fetchServersSuccess, ServiceActions.fetchServersError);
  ServiceActions.fetchServers(service);
  expect((await listed).id).toBe(ServiceActions.fetchServersSuccess.id);
});
