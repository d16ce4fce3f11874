import { noop } from 'es-toolkit';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { startDemo } from '../../../../../test/browser/demo';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import ArchiveActions from '../../actions/ArchiveActions';
import SearchSelectionActions from '../../actions/SearchSelectionActions';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import ViewActions from '../../actions/ViewActions';
import { OemContent } from '../../libs/OemContent';
import { Camera } from '../../types/Camera';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { getServerKey } from '../../types/StoreUtils';
import { resetAllData } from '../../utils/storage/container';
import APIFetchStore from '../APIFetchStore';
import ArchiveStore from '../ArchiveStore';
import CameraStore from '../CameraStore';
import SearchSelectionStore from '../SearchSelectionStore';
import ServerStore from '../ServerStore';
import ServiceStore from '../ServiceStore';
import ViewStore from '../ViewStore';
import { shouldDisplayAddServerAlert } from './app';
import { stateContainer } from './index';
import { expandListItems, getExpandedListItems } from './list';
import {
  addWebService,
  deleteWebService,
  enableService,
  fetchUpdateVersion,
  getUpdateVersion,
  setWebServiceAuth,
  setWebServiceUrl,
} from './service';

const OPEN = { url: 'gate.example', authType: 'none', passthrough: true, username: '', password: '' };

/** Adds a web service as the user does, and gives its live object. */
function add(options: Partial<typeof OPEN & { name: string }> = {}) {
  stateContainer.dispatch(addWebService({ ...OPEN, ...options }));
  const service = ServiceStore.getServices().at(-1);
  if (!service) throw new Error('The web service was not added.');
  return service;
}

beforeEach(() => {
  ApplicationActions.resetAllData();
  stateContainer.dispatch(resetAllData());
});

const USER = { username: 'operator', password: 'pä ss&1' };

test.each([
  { what: 'without a log-in', options: {}, userData: { authUsername: '', useDefaultCredentials: false } },
  {
    what: 'with a log-in of its own',
    options: { authType: 'qdm', passthrough: false, ...USER },
    userData: { authUsername: 'operator', authPassword: 'pä ss&1', useDefaultCredentials: false },
  },
  {
    what: 'whose recorders want a log-in',
    options: { passthrough: false, ...USER },
    userData: { authUsername: '', useDefaultCredentials: true, defaultPassword: 'pä ss&1' },
  },
  {
    what: 'with a name, and too much in its address',
    options: { url: ' HTTPS://ann:secret@gate.example?token=1#top ', name: 'Gate' },
    userData: {
      enteredUrl: 'HTTPS://gate.example',
      url: 'https://gate.example/',
      name: 'Gate',
      unknownProtocol: false,
    },
  },
])('a web service $what is known to the flux stores at once', ({ options, userData }) => {
  expect(shouldDisplayAddServerAlert(stateContainer.getState())).toBe(true);
  const service = add(options);
  expect(shouldDisplayAddServerAlert(stateContainer.getState())).toBe(false);
  expect(ServiceStore.getEnabledServices()).toEqual([service]);
  expect(ServiceStore.getUserData(service)).toMatchObject(userData);
});

test('a web service keeps its object when its settings change, and its password when none is given', async () => {
  const service = add({ authType: 'qdm', passthrough: false, ...USER });
  const userData = () => ServiceStore.getUserData(service);
  stateContainer.dispatch(setWebServiceUrl(service.slug, 'http://depot.example'));
  stateContainer.dispatch(setWebServiceAuth(service.slug, true, 'guard', '  '));
  await expect
    .poll(userData)
    .toMatchObject({ authUsername: 'guard', authPassword: 'pä ss&1', enabled: true });
  expect(service.url()).toBe('http://depot.example/');

  ServiceActions.disableService(service);
  stateContainer.dispatch(setWebServiceAuth(service.slug, true, 'guard', 'new'));
  await expect.poll(userData).toMatchObject({ authPassword: 'new', enabled: false });
  stateContainer.dispatch(enableService(service.slug));
  expect(ServiceStore.getEnabledServices()).toEqual([service]);
});

test('whoever logs in to a web service gets no cloud of the user before, where recorders know no other name', async () => {
  const service = add({ authType: 'qdm', passthrough: false, ...USER });
  const [open, named] = ['1', '2'].map((id) => new KZWEB2.Server(service, 'Recorder', id, false));
  if (!open || !named) throw new Error('There are two recorders.');
  ServiceActions.fetchServersSuccess(service, [open, named]);
  ServerActions.updateServerSettings({ server: named, loginType: ServerLoginTypes.explicit, ...USER });
  for (const server of [open, named]) ArchiveActions.fetchArchiveTargetsSuccess(server, []);
  const getKnown = () => Object.keys(ArchiveStore.getState().targets);

  const logIn = async (username: string, password: string) => {
    stateContainer.dispatch(setWebServiceAuth(service.slug, true, username, password));
    await expect.poll(() => ServiceStore.getUserData(service)).toMatchObject({ authPassword: password });
  };
  await logIn(USER.username, 'new');
  expect(getKnown()).toEqual([open, named].map((server) => getServerKey(server)));
  await logIn('guard', 'other');
  expect(getKnown()).toEqual([getServerKey(named)]);
});

test('a web service that is changed ends all its calls, and begins anew', async () => {
  const service = add();
  ServiceActions.fetchServersSuccess(service, []);
  stateContainer.dispatch(setWebServiceUrl(service.slug, 'http://depot.example'));
  await expect.poll(() => APIFetchStore.getAPIFetchStates(service)).toEqual({});
});

test('of several recorders only those are in use that the user has chosen, also when the address changes', async () => {
  const service = add();
  const [gate, depot] = ['1', '2'].map((id) => new KZWEB2.Server(service, 'Recorder', id, false));
  if (!gate || !depot) throw new Error('There are two recorders.');
  ServiceActions.fetchServersSuccess(service, [gate, depot]);
  expect(ServerStore.getEnabledServers()).toEqual([]);
  ServerActions.enableServer(depot);
  stateContainer.dispatch(setWebServiceUrl(service.slug, 'http://depot.example'));
  await expect.poll(() => service.url()).toBe('http://depot.example/');
  expect([gate, depot].map((server) => ServerStore.getUserData(server)?.enabled)).toEqual([false, true]);
});

test('what belongs to a web service or a recorder goes with it, and nothing else does', () => {
  const [gone, kept] = [add(), add({ url: 'depot.example' })];
  const servers = [gone, kept].flatMap((service) => {
    const listed = ['1', '12'].map((id) => new KZWEB2.Server(service, `Recorder ${id}`, id, false));
    ServiceActions.fetchServersSuccess(service, listed);
    for (const server of listed)
      ServerActions.fetchCamerasSuccess(server, [new KZWEB2.Camera(server, '771')]);
    return listed;
  });
  const [, , first, twelfth] = servers;
  if (!first || !twelfth) throw new Error('There are four recorders.');
  for (const server of servers) ServerActions.enableServer(server);

  stateContainer.dispatch(deleteWebService(gone.slug));
  expect(ServiceStore.getServices()).toEqual([kept]);
  expect(ServerStore.getServers()).toEqual([first, twelfth]);
  expect(ServerStore.toStorageData().servers).toHaveLength(2);

  ServerActions.disableServer(first);
  expect(ServerStore.getEnabledServers()).toEqual([twelfth]);
  expect(CameraStore.getAllSourceCameras().map(({ server }) => server)).toEqual([twelfth]);
});

/** Enters a site of two recorders, which its web service may number otherwise each time. The first one has a camera. */
function enterSite({ ids, authType = 'none' }: { ids: readonly string[]; authType?: string }) {
  const service = add({ authType });
  service.auth.type = authType;
  const servers = ids.map((id, index) => {
    const server = new KZWEB2.Server(service, 'Recorder', id);
    return Object.assign(server, { detailInfo: { serialNo: `G-${index}` } });
  });
  ServiceActions.fetchServersSuccess(service, servers);
  const [server] = servers;
  if (!server) throw new Error('There are two recorders.');
  return { service, server, camera: new Camera(new KZWEB2.Camera(server, '771')) };
}

/** Keeps a view with one camera of a recorder. */
function keepView(server: KZWEB2.Server) {
  const place = { index: 0, serverKey: getServerKey(server), item: '771', type: 0 };
  ViewActions.updateClientView({ name: 'Mine', size: 1, items: [place] });
  return place;
}

/** Has the next run know nothing of a site but what was stored. */
function restartOutOfReach(service: KZWEB2.Service): void {
  ServiceActions.disableService(service);
  ServerActions.loadStorageData(JSON.parse(JSON.stringify(ServerStore.toStorageData())));
}

test.each([
  { site: 'that is out of reach', authType: 'none', prepare: restartOutOfReach },
  { site: 'with a log-in of its own that is out of reach', authType: 'qdm', prepare: restartOutOfReach },
  { site: 'that lists its recorders only after a log-in', authType: 'qdm', prepare: noop },
])(
  'whoever removes a site $site and enters it again finds their views and previous searches, but no log-in',
  ({ authType, prepare }) => {
    const { service, server, camera } = enterSite({ ids: ['1', '2'], authType });
    ServerActions.updateServerSettings({ server, loginType: ServerLoginTypes.explicit, ...USER });
    ServerActions.enableServer(server);
    const place = keepView(server);
    SearchSelectionActions.setItems([camera]);
    SearchSelectionActions.recordHistory(SearchSelectionStore.getStart());

    prepare(service);
    stateContainer.dispatch(deleteWebService(service.slug));
    const again = enterSite({ ids: ['2', '1'], authType });
    expect(ServerStore.getEnabledServers()).toEqual([]);
    ServerActions.enableServer(again.server);
    expect(ViewStore.getClientView('Mine')?.items).toEqual([
      { ...place, serverKey: getServerKey(again.server) },
    ]);
    expect(SearchSelectionStore.getHistory()[0]?.items[0]?.key).toBe(again.camera.key);
    expect(ServerStore.getUserData(again.server)).toMatchObject({ username: '', password: '' });
  },
);

test('whoever enters a site again before they remove its old entry has their views at once', () => {
  const { service, server } = enterSite({ ids: ['1', '2'] });
  const place = keepView(server);
  const again = enterSite({ ids: ['2', '1'] });
  ServerActions.enableServer(again.server);
  stateContainer.dispatch(deleteWebService(service.slug));
  expect(ViewStore.getClientView('Mine')?.items).toEqual([
    { ...place, serverKey: getServerKey(again.server) },
  ]);
});

test('rows that were open in a list are forgotten with their web service', () => {
  const [gate, yard] = [add(), add({ url: 'yard.example' })];
  const keyOf = ({ slug }: KZWEB2.Service) => `${slug}/1/|7-streams`;
  stateContainer.dispatch(expandListItems('cameras', [keyOf(gate), keyOf(yard)]));
  stateContainer.dispatch(deleteWebService(gate.slug));
  expect(getExpandedListItems(stateContainer.getState(), 'cameras')).toEqual({ [keyOf(yard)]: true });
});

test('the latest version is read out of the update information, and asked for again after a failure', async () => {
  const demo = await startDemo({ anyOrigin: true });
  const { update } = OemContent.url;
  OemContent.url.update = `${demo.url}webservice.txt`;
  onTestFinished(() => {
    OemContent.url.update = update;
  });
  await demo.answer('webservice.txt', { status: 500 }, { body: 'Latest version: 24.09.2.0 (build 7)' });

  await stateContainer.dispatch(fetchUpdateVersion);
  expect(getUpdateVersion(stateContainer.getState())).toBe(undefined);

  const onChange = vi.fn();
  onTestFinished(ServiceStore.listen(onChange));
  await Promise.all([
    stateContainer.dispatch(fetchUpdateVersion),
    stateContainer.dispatch(fetchUpdateVersion),
  ]);
  expect(getUpdateVersion(stateContainer.getState())).toBe('24.09.2.0');
  expect(onChange).toHaveBeenCalledOnce();
});
