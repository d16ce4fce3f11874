/*
 * Sends actions to the store of web services and checks what its getters give afterwards. A test
 * usually gets its live object from `load`, lets it tell about itself through `learn` or single
 * actions, and compares the outcome with `LEARNT` or `UNKNOWN`. All tests work on the one store of
 * the module, where details are filed by slug, so the same slug means the same web service. Tests
 * that look at known recorders or secure addresses start the fake phone first, because
 * `getSoughtService` leaves these out in a desktop browser.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { startFakePhone } from '../../../../test/browser/fakePhone';
import { forgetRun } from '../../../../test/browser/forgetRun';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import { noteProof } from '../actions/proofs';
import ServiceActions from '../actions/ServiceActions';
import { AddressType } from '../types/AddressType';
import type { MigratedService } from '../types/MigratedService';
import ServiceStore from './ServiceStore';

const VERSION = new KZWEB2.ServiceVersion(24, 9, 1);
/**
 * For tests that don't care about updates. The store still keeps it as the version to install,
 * which `readDetails` doesn't look at.
 */
const NO_VERSION = new KZWEB2.ServiceVersion();

/**
 * The slug is the key for user data and details, so changes passed to `load` leave it alone unless
 * a test wants another web service.
 */
const GATE: MigratedService = { slug: 'k3x9q2', url: 'https://gate.example/vms', protocol: 'https' };

/** Hands over one web service, as the settings do at the start, and gives its live object. */
function load(changes: Partial<MigratedService> = {}) {
  // The list handed over replaces the one that is held. A slug that is held already keeps its live
  // object, so a second call can return the same one.
  ServiceActions.loadMigratedData({ services: [{ ...GATE, ...changes }] });
  const [service] = ServiceStore.getServices();
  if (!service) throw new Error('The web service was not loaded.');
  return service;
}

// Details stay filed under the slug, which is the same in all tests, so what one test has learnt
// would otherwise turn up in the next.
beforeEach(forgetRun);

/** Gives a function by which a web service lists recorders of these serial numbers, and which gives those that it is known by then. */
const hearing =
  (service: KZWEB2.Service) =>
  (...serials: string[]) => {
    // The id is the place in the list, so a new serial number at the same place counts as an
    // exchanged recorder, and one that is missing at the end as switched off.
    const servers = serials.map((serialNo, index) =>
      Object.assign(new KZWEB2.Server(service, serialNo, `${index}`), { detailInfo: { serialNo } }),
    );
    // The store may refuse this list. The result is therefore what is known afterwards, not what
    // was listed.
    ServiceActions.fetchServersSuccess(service, servers);
    return ServiceStore.getSoughtService(service).known?.recorders.map(({ serial }) => serial);
  };

/** Lets a web service tell all that it can, and be reached at another address than the entered one. */
function learn(service: KZWEB2.Service) {
  const named = new KZWEB2.ServiceAddresses([new KZWEB2.NetworkAddress('http', '10.0.0.4')]);
  const { external, internal } = AddressType;
  const found = { address: 'https://gate.example/vms/', type: external };
  // Must come first: an `https` address that isn't the relay's is added to the secure addresses,
  // and as it matches the entered one, the original address is kept too.
  ServiceActions.performAddressSelectionSuccess(service, found);
  const server = new KZWEB2.Server(service, 'Gate', '1');
  server.detailInfo = new KZWEB2.ServerDetailInfo(undefined, undefined, undefined, 'G-1');
  // Taken without any proof, because no recorders are known yet.
  ServiceActions.fetchServersSuccess(service, [server]);
  ServiceActions.setVersion(service, VERSION, NO_VERSION);
  // Sent while the address in use is still `https`, so the store takes the addresses as they are
  // instead of merging them with what it knows.
  ServiceActions.fetchAddressesSuccess(service, named, []);
  ServiceActions.performExternalAuthLoginSuccess(service);
  ServiceActions.fetchResourceKeySuccess(service);
  ServiceActions.fetchFCMCapabilitySuccess(service, true);
  // Comes last so that this address stays in use. It is plain `http`, so it becomes the last
  // address but not a secure one.
  ServiceActions.performAddressSelectionSuccess(service, { address: 'http://10.0.0.4/', type: internal });
}

/**
 * Reduces what would be awkward to compare: the addresses to a count, and the time of the resource
 * key, which is taken from the clock, to whether there is one.
 */
const readDetails = (service: KZWEB2.Service) => ({
  url: service.url(),
  addressType: ServiceStore.getAddressType(service),
  originalAddress: ServiceStore.getOriginalAddress(service)?.hostname,
  lastAddress: ServiceStore.getLastAddress(service)?.hostname,
  addresses: ServiceStore.getAddresses(service)?.internal.length,
  version: ServiceStore.getVersion(service)?.toString(),
  isLoggedIn: ServiceStore.getAuthState(service)?.loggedIn,
  hasResourceKey: ServiceStore.getResourceKeyTime(service) !== undefined,
  capable: ServiceStore.getServiceFCMCapability(service),
});

/**
 * The state after `learn`. The original address still names the entered host, although the address
 * in use has moved on to 10.0.0.4. The version 24, 9, 1 is written with a two-digit second part
 * and a fourth part of 0.
 */
const LEARNT = {
  url: 'http://10.0.0.4/',
  addressType: AddressType.internal,
  originalAddress: 'gate.example',
  lastAddress: '10.0.0.4',
  addresses: 1,
  version: '24.09.1.0',
  isLoggedIn: true,
  hasResourceKey: true,
  capable: true,
};

/** What a web service is known to be before it has told anything. */
const UNKNOWN = {
  addressType: undefined,
  originalAddress: undefined,
  lastAddress: undefined,
  addresses: undefined,
  version: undefined,
  isLoggedIn: undefined,
  hasResourceKey: false,
  capable: false,
};

test('what was found out about addresses comes back after a restart, and nothing secret is kept', () => {
  const service = load({ auth: { enabled: true, username: 'operator', password: 'open sesame' } });
  learn(service);
  // Goes through JSON as a stored document does, so that class instances become plain objects and
  // undefined fields drop out.
  const stored = JSON.parse(JSON.stringify(ServiceStore.toStorageData()));
  const inside = { protocol: 'http', hostname: '10.0.0.4', port: 80 };
  const entered = { protocol: 'https', hostname: 'gate.example', port: 443, path: '/vms/' };
  // The whole document is compared, so the user name and password given above would make this fail
  // if they were written.
  expect(stored).toEqual({
    services: [
      {
        slug: 'k3x9q2',
        originalAddress: entered,
        lastAddress: inside,
        addresses: { internal: [inside], detected: [] },
        recorders: [{ id: '1', serial: 'G-1' }],
        secureAddresses: ['https://gate.example/vms/'],
      },
    ],
  });
  // Even a call that asks for credentials gives the same, since the document holds none.
  expect(ServiceStore.toExportData(true)).toEqual(ServiceStore.toStorageData());

  ApplicationActions.resetAllData();
  const onChange = vi.fn();
  onTestFinished(ServiceStore.listen(onChange));
  ServiceActions.loadStorageData(stored);
  expect(onChange).not.toHaveBeenCalled(); // the document would be written without the web services
  // Without a scheme, the entered address alone can't yield the `https` place expected below. That
  // has to come from the stored details, which wait under the slug until the settings hand over
  // the web service.
  const withoutScheme = { url: 'gate.example/vms', protocol: '' };
  startFakePhone();
  const { first, others, known } = ServiceStore.getSoughtService(load(withoutScheme));
  expect([first, ...(others ?? [])].map((place) => place.map(({ address }) => address))).toEqual([
    ['http://10.0.0.4/'],
    ['https://gate.example/vms/'],
  ]);
  expect(known?.recorders).toEqual([{ id: '1', serial: 'G-1' }]);

  // The outer `services` is the storage key of the store, the inner one the list in its document.
  ApplicationActions.applyRestoreData({ services: { services: [{ slug: 'k3x9q2', lastAddress: inside }] } });
  // One call is for the web service handed over by `load` above, the other for the restored
  // backup. Loading the stored document added none.
  expect(onChange).toHaveBeenCalledTimes(2);
  // The backup names no original address, and the one known before is gone: details of a restored
  // web service are replaced, not merged. Loading the same entered address again changes nothing.
  expect(readDetails(load(withoutScheme))).toMatchObject({
    lastAddress: '10.0.0.4',
    originalAddress: undefined,
  });
});

// Without `enteredUrl` the store forgets the log-in, version and address type but keeps the
// addresses. With another one it drops the addresses too, and keeps the entered one as the
// original address only if its scheme is known.
test.each([
  {
    title: 'stays',
    changes: { authPassword: 'new' },
    authType: 'qdm',
    kept: {
      lastAddress: '10.0.0.4',
      originalAddress: 'gate.example',
      addresses: 1,
      url: 'http://10.0.0.4/',
    },
  },
  {
    title: 'goes when the user enters another one',
    changes: { enteredUrl: 'https://depot.example', unknownProtocol: false },
    authType: '',
    kept: { lastAddress: undefined, originalAddress: 'depot.example' },
  },
  {
    title: 'goes when the scheme of another one has yet to be found out',
    changes: { enteredUrl: 'depot.example', unknownProtocol: true },
    authType: '',
    kept: { lastAddress: undefined, originalAddress: undefined },
  },
])(
  'a changed web service is asked everything again, and its last address $title',
  ({ changes, authType, kept }) => {
    const service = load();
    // Set by hand, to show whether the change resets the log-in of the live object: it stays for a
    // new password and is emptied for another host.
    service.auth.type = 'qdm';
    learn(service);
    expect(readDetails(service)).toEqual(LEARNT);
    ServiceActions.setUserData({ service, userData: changes });
    // A fresh object writes the entered address the way `url()` does, with a slash at the end. In
    // the first case `kept` overrides it, as the address in use stays.
    const url = new KZWEB2.Service(changes.enteredUrl ?? GATE.url).url();
    // What was said about push notifications survives both kinds of change, hence `capable: true`
    // over the `false` of `UNKNOWN`.
    expect(readDetails(service)).toEqual({ ...UNKNOWN, capable: true, url, ...kept });
    expect(ServiceStore.getUserData(service)).toMatchObject(changes);
    expect(service.auth.type).toBe(authType);
  },
);

test('a web service that was deleted and is added again is new', () => {
  const service = load();
  learn(service);
  ServiceActions.deleteService(service);
  expect(ServiceStore.toStorageData()).toEqual({ services: [] });
  // The stored document lists details of held web services only, so the empty list above can't
  // show leftovers. Loading the same slug again does: they would reappear here.
  expect(readDetails(load({ protocol: '' }))).toEqual({ ...UNKNOWN, url: 'https://gate.example/vms/' });
});

test('a web service that the settings hand over again keeps its object, and the address that was chosen', () => {
  const service = load();
  learn(service);
  // Others may hold on to the live object, so it has to be the same one, not an equal one.
  expect(load({ name: 'Gate' })).toBe(service);
  expect(readDetails(service)).toEqual(LEARNT);
  expect(service.name).toBe('Gate');
  // Another entered address under the same slug makes the store go back to it and drop the last
  // address.
  load({ url: 'https://depot.example' });
  expect(readDetails(service)).toMatchObject({ url: 'https://depot.example/', lastAddress: undefined });
});

/** Who tells the latest version that there is to install. */
const tell = {
  file: () => ServiceActions.kzFileInfoRetrieved(new KZWEB2.ServiceVersion(24, 10)),
  service: (service: KZWEB2.Service) =>
    ServiceActions.setVersion(service, VERSION, new KZWEB2.ServiceVersion(24, 9, 2)),
};

test.each([
  { sources: ['service'], latest: '24.09.2.0' },
  { sources: ['service', 'file'], latest: '24.09.2.0' },
  { sources: ['file', 'service'], latest: '24.10.0.0' },
] as const)('the latest version, told by $sources, is $latest', ({ sources, latest }) => {
  const service = load();
  // Comes before any version is known, so the flag survives only if both handlers carry the rest
  // of the update information along.
  ServiceActions.canUpdateDirectRequestDetermined({ service, canDirectRequest: true });
  for (const source of sources) tell[source](service);
  const { version, canDirectRequest } = ServiceStore.getUpdateInfo(service) ?? {};
  expect([`${version}`, canDirectRequest]).toEqual([latest, true]);
});

test.each([
  { version: '8.7.12.9', method: 'KZWEB2.Search.getSearch (Audio)', supported: false },
  { version: '8.7.13.0', method: 'KZWEB2.Search.getSearch (Audio)', supported: true },
  { version: '19.5.0.0', method: 'KZWEB2.Service.getAddresses', supported: true },
  { version: '19.5.0.0', method: 'KZWEB2.AnalyticRule.pushNotificationSubscribe', supported: false },
  { version: '20.3.99.5', method: 'KZWEB2.VideoStream-mutable-websockets', supported: false },
  { version: '20.3.100.0', method: 'KZWEB2.VideoStream-mutable-websockets', supported: true },
  { version: '7.6.0.0', method: 'KZWEB2.Metadata.getFrameAtTime', supported: true },
])('whether version $version can do $method: $supported', ({ version, method, supported }) => {
  // No web service is loaded yet, so there is none that could support it. The same question about
  // a loaded one of unknown version gives true.
  expect(ServiceStore.apiMethodSupportedAny(method)).toBe(false);
  const service = load();
  expect(ServiceStore.apiMethodSupported(service, method)).toBe(true); // until its version is known
  const current = new KZWEB2.ServiceVersion();
  current.populateFromString(version);
  ServiceActions.setVersion(service, current, NO_VERSION);
  expect(ServiceStore.apiMethodSupported(service, method)).toBe(supported);
  expect(ServiceStore.apiMethodSupportedAny(method)).toBe(supported);
});

// The first two rows let the version decide, with the limit at 23.9. In the last two an answer
// goes against the version and wins, also when it is `false`.
test.each([
  { version: '23.8.9.9', said: undefined, capable: false },
  { version: '23.9.0.0', said: undefined, capable: true },
  { version: '23.8.9.9', said: true, capable: true },
  { version: '23.9.0.0', said: false, capable: false },
])(
  'version $version, which has said $said of push notifications, delivers them: $capable',
  ({ version, said, capable }) => {
    const service = load();
    // A web service of which neither an answer nor a version is known is left out, not listed as
    // `false`.
    expect(ServiceStore.getFCMCapability()).toEqual({});
    const current = new KZWEB2.ServiceVersion();
    current.populateFromString(version);
    ServiceActions.setVersion(service, current, NO_VERSION);
    if (said !== undefined) ServiceActions.fetchFCMCapabilitySuccess(service, said);
    expect(ServiceStore.getFCMCapability()).toEqual({ [service.slug]: capable });
  },
);

test('what a web service says of itself once more is announced only if it is new', () => {
  const service = load();
  learn(service);
  // Addresses are known by now, so further ones are refused without proof, and the changed address
  // below would go unnoticed.
  noteProof(service);
  const onChange = vi.fn();
  onTestFinished(ServiceStore.listen(onChange));
  const tellAgain = (hostname: string) => {
    // Built anew on each call, so silence on a repeat shows that values are compared, not objects.
    const named = new KZWEB2.ServiceAddresses([new KZWEB2.NetworkAddress('http', hostname)]);
    ServiceActions.setVersion(service, VERSION, NO_VERSION);
    ServiceActions.fetchAddressesSuccess(service, named, []);
    ServiceActions.fetchFCMCapabilitySuccess(service, true);
  };
  tellAgain('10.0.0.4');
  expect(onChange).not.toHaveBeenCalled();
  tellAgain('10.0.0.5');
  // Of the three actions just one brings news, the changed address, so there is one announcement.
  expect(onChange).toHaveBeenCalledTimes(1);
});

test('a phone logs out of the web services when the application goes away, and writes nothing', () => {
  startFakePhone();
  const service = load();
  service.auth.token = 'T-1';
  ServiceActions.performExternalAuthLoginSuccess(service);
  // Listens only from here, as the log-in above makes an announcement of its own.
  const onChange = vi.fn();
  onTestFinished(ServiceStore.listen(onChange));
  ApplicationActions.setRunState(false);
  // The change to `false` alone leaves the token in force; it is gone after the change to `true`.
  expect(service.auth.isAuthenticated()).toBe(true);
  ApplicationActions.setRunState(true);
  expect(service.auth.isAuthenticated()).toBe(false);
  expect(ServiceStore.getAuthState(service)).toEqual({ loggedIn: true }); // the keep-alive logs in again
  expect(onChange).not.toHaveBeenCalled();
});

test('who a web service is, is learnt only while its address is proven, since somebody else may have it later', () => {
  startFakePhone();
  const service = load();
  const hearOf = hearing(service);
  expect(hearOf('G-1')).toEqual(['G-1']);
  // G-1 is known and nothing is proven, so a list that shares nothing with it is ignored.
  expect(hearOf('X-1')).toEqual(['G-1']);
  noteProof(service);
  // With proof the list counts. G-2 has the id 0 that G-1 had, so it takes its place instead of
  // joining it.
  expect(hearOf('G-2')).toEqual(['G-2']);
});

test.each([
  { by: 'http://10.0.0.4/', detected: ['gate.example'] },
  { by: 'https://gate.example/', detected: [] },
])(
  'another external address that is named at $by joins or replaces one that has proven itself',
  ({ by, detected }) => {
    startFakePhone();
    const service = load({ url: 'gate.example', protocol: '' });
    const at = (protocol: string, hostname: string) => new KZWEB2.NetworkAddress(protocol, hostname);
    const name = (external: string) => {
      // Needed each time: once addresses are known, further ones are taken only from a proven web
      // service.
      noteProof(service);
      const addresses = new KZWEB2.ServiceAddresses([at('http', '10.0.0.4')], [], at('https', external));
      ServiceActions.fetchAddressesSuccess(service, addresses, []);
    };
    name('gate.example');
    // The first address enters the secure ones. The second decides the case: `http` leaves them as
    // they are, and the same `https` address again isn't added twice.
    for (const address of ['https://gate.example/', by])
      ServiceActions.performAddressSelectionSuccess(service, { address, type: AddressType.external });
    // Naming the same address a second time must neither list the former one twice nor lose it.
    for (const _time of ['first', 'second']) name('depot.example');
    const known = ServiceStore.getAddresses(service);
    expect(known?.external?.hostname).toBe('depot.example');
    expect(known?.detected.map(({ hostname }) => hostname)).toEqual(detected);
    expect(ServiceStore.getSoughtService(service).known?.secureAddresses).toEqual(['https://gate.example/']);
  },
);

test('a web service is still known after its recorders were exchanged one after another, and one was off', () => {
  startFakePhone();
  const hearOf = hearing(load());
  hearOf('G-1', 'H-1', 'I-1');
  // H-1 and I-1 are missing by id and by serial number, so they count as switched off and stay
  // known.
  expect(hearOf('G-1')).toEqual(['G-1', 'H-1', 'I-1']);
  expect(hearOf('G-2', 'H-1', 'I-1')).toEqual(['G-2', 'H-1', 'I-1']);
  // Judged against the previous list, not the first one: G-2 and I-1 are known by now, two of
  // three, although only I-1 is left of the original recorders.
  expect(hearOf('G-2', 'H-2', 'I-1')).toEqual(['G-2', 'H-2', 'I-1']);
  expect(hearOf('X-1', 'X-2', 'I-1')).toEqual(['G-2', 'H-2', 'I-1']); // another site, which shares one with it
});
