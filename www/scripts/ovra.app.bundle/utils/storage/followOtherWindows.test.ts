/*
 * Checks, in a real browser page, how windows share the documents in local storage while their
 * panels, lists and scroll place stay their own in session storage. The page under test is one
 * window, opened by `openStorage`, and a hidden role falls to an iframe of the same origin, whose
 * writes reach the page as storage events. Changes go in through actions and dispatches, and
 * results are read from the stores as well as from the stored texts. What arrives from the other
 * window does so later, so such expectations poll. The tests share `close`, both storages and the
 * stores, which `beforeEach` sets back.
 */
import { findBrowserCredentials } from '@brinmoor/credentials';
import { merge } from 'es-toolkit';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { addService } from '../../../../../test/browser/addService';
import { forgetRun } from '../../../../../test/browser/forgetRun';
import { connectRecorder, copyToCloud, listRecorder } from '../../../../../test/browser/knownRecorders';
import * as KZWEB2 from '../../../api-v2';
import PanelActions from '../../actions/PanelActions';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import SettingsActions from '../../actions/SettingsActions';
import UiStateActions from '../../actions/UiStateActions';
import ViewActions from '../../actions/ViewActions';
import { credentials } from '../../libs/device/credentials';
import { LayoutTypes } from '../../libs/video/LayoutTypes';
import { findArchiveTarget } from '../../stores/aggregators/findArchiveTarget';
import { getServerStatus } from '../../stores/aggregators/Server';
import CameraStore from '../../stores/CameraStore';
import { stateContainer } from '../../stores/container/index';
import { filterList, getListFilter, getListSort } from '../../stores/container/list';
import { adoptWebService, changeWebService, deleteWebService } from '../../stores/container/service';
import { readWebService } from '../../stores/container/WebService';
import PanelStore from '../../stores/PanelStore';
import PermissionsStore from '../../stores/PermissionsStore';
import SearchSelectionStore from '../../stores/SearchSelectionStore';
import ServerStore from '../../stores/ServerStore';
import ServiceStore from '../../stores/ServiceStore';
import SettingsStore from '../../stores/SettingsStore';
import { createService } from '../../stores/service/createService';
import UiStateStore from '../../stores/UiStateStore';
import ViewStore from '../../stores/ViewStore';
import { ConnectionTypes } from '../../types/ConnectionTypes';
import { Permission } from '../../types/Permission';
import { type ServerLoginType, ServerLoginTypes } from '../../types/ServerLoginTypes';
import { importBackup } from '../backup/importBackup';
import { openStorage } from './openStorage';
import { scrollViewPlace } from './scrollViewPlace';

/**
 * A missing entry reads as an empty object, so that the other window can also write a document
 * that isn't stored yet.
 */
const read = (key: string) => JSON.parse(localStorage.getItem(key) ?? '{}');
const view = (name: string) => ({ name, size: 1, items: [] });
const viewNames = () => ViewStore.getClientViews().map(({ name }) => name);
const storedViewNames = () => read('views').clientViews.map(({ name }: { name: string }) => name);

/** Another window of the browser, which changes members of a document. */
function openOtherWindow() {
  // A browser sends storage events to the other documents of an origin, not to the one that
  // writes. The frame shares this page's local storage but counts as another document, so its
  // writes raise the event here.
  const frame = document.body.appendChild(document.createElement('iframe'));
  onTestFinished(() => frame.remove());
  // `merge` goes into arrays index by index: `[{ loginType }]` changes one member of the first
  // element and keeps the rest, and an empty array removes nothing. To shorten a list, a test has
  // to set or remove the entry itself.
  return (key: string, changes: object) =>
    frame.contentWindow?.localStorage.setItem(key, JSON.stringify(merge(read(key), changes)));
}

/**
 * Ends the window that is open at the moment. `startAgain` puts a new function here, so call it
 * through the variable and don't hold on to an older one.
 */
let close: () => void;

/** Ends this window, and begins it anew, or another one, with what is stored by then. */
async function startAgain({ isNew = false, meanwhile = () => {} } = {}) {
  // Closing comes before the copy, because it writes what still waits: `keepContainer` flushes the
  // look of the lists at this point.
  close();
  const arrangement = { ...sessionStorage };
  forgetRun();
  sessionStorage.clear();
  // Runs while no window is open and session storage is empty, so the start that follows has to
  // find these changes in local storage by itself.
  meanwhile();
  // Session storage survives a reload but is empty in a new window. Putting the copy back makes
  // this a reload; leaving it out makes it a new window.
  if (!isNew) Object.assign(sessionStorage, arrangement);
  close = await openStorage();
}

beforeEach(async () => {
  forgetRun();
  localStorage.clear();
  sessionStorage.clear();
  close = await openStorage();
  // The arrow function looks up `close` only when the test ends, and so ends the last window even
  // after several calls of `startAgain`.
  onTestFinished(() => close());
});

test('a window takes over what another one sets, keeps its own panels and lists, and writes nothing for that', async () => {
  PanelActions.setLayout({ id: 'live', layout: LayoutTypes[2] });
  UiStateActions.setListSelection({ id: 'live', selected: 'recent' });
  const write = openOtherWindow();
  // The spy sits on this page's storage object. The frame writes through its own, so the calls
  // counted are those of the window under test.
  const setItem = vi.spyOn(localStorage, 'setItem');
  onTestFinished(() => setItem.mockRestore());
  write('panels', { current: { ...view('1x1') } });
  write('settings', { video: { quality: 3 } });
  write('views', { clientViews: [view('Gate')] });
  write('searchSelection', { history: [{ start: 1, items: [{ name: 'Gate', key: 'k3/1/|7' }] }] });
  write('uiState', { listSelection: { live: 'ptz' } });
  write('container', {
    settings: { preventSleep: 'noSleep' },
    list: { cameras: { filter: 'gate', sort: 'alphabetical' } },
  });

  // The container was written last and `followOtherWindows` handles events in one chain, so this
  // waits for the end of the queue. The first event also has to wait for the import of `takeOver`.
  await expect.poll(() => stateContainer.getState().settings.preventSleep).toBe('noSleep');
  await expect.poll(SettingsStore.getImageQuality).toBe(3);
  const container = stateContainer.getState();
  // The shared setting has arrived, but the filter "gate" and the alphabetical order from the same
  // document have not: the lists keep their initial look.
  expect([getListFilter(container, 'cameras'), getListSort(container, 'cameras')]).toEqual(['', 'normal']);
  expect(UiStateStore.getListSelection('live')).toBe('recent');
  expect([viewNames(), SearchSelectionStore.getHistory().length]).toEqual([['Gate'], 1]);
  expect(PanelStore.getLayout('live')).toBe(LayoutTypes[2]);
  // A write in answer to an event would raise an event in the other window, and two windows could
  // go on answering each other.
  expect(setItem.mock.calls).toEqual([]);

  // The window's own next change does go to the shared document, where it replaces the 1x1 view of
  // the other window.
  PanelActions.setLayout({ id: 'live', layout: LayoutTypes[3] });
  expect(read('panels').current).toMatchObject({ size: LayoutTypes[3]?.length });
});

test('a window that is loaded anew finds its own panels and lists, and a new one those that were left last', async () => {
  const getArrangement = () => [
    PanelStore.getLayout('live').length,
    UiStateStore.getListSelection('live'),
    getListFilter(stateContainer.getState(), 'cameras'),
    scrollViewPlace.read(),
  ];
  PanelActions.setLayout({ id: 'live', layout: LayoutTypes[2] });
  UiStateActions.setListSelection({ id: 'live', selected: 'recent' });
  stateContainer.dispatch(filterList('cameras', 'yard'));
  scrollViewPlace.write('gate/1/|7');
  // Taken before the other window writes, so that the comparison after the reload is with this
  // window's own values.
  const own = getArrangement();
  const write = openOtherWindow();
  const meanwhile = () => {
    write('panels', { current: { ...view('1x1') } });
    write('uiState', { listSelection: { live: 'ptz' } });
    write('container', { settings: { preventSleep: 'noSleep' }, list: { cameras: { filter: 'gate' } } });
    // The place is plain text and no JSON, so `write`, which parses and merges, can't be used for
    // it.
    localStorage.setItem('liveScrollViewCamera', 'mill/1/|3');
  };
  await startAgain({ meanwhile });
  expect(getArrangement()).toEqual(own);
  expect(stateContainer.getState().settings.preventSleep).toBe('noSleep');
  // With an empty session storage, the window begins with what local storage holds: a view of size
  // 1 gives a layout of length 1, and the rest comes from the other window as well.
  await startAgain({ isNew: true, meanwhile });
  expect(getArrangement()).toEqual([1, 'ptz', 'gate', 'mill/1/|3']);
  // The new window never chose "ptz" itself, but has had it as its own since its start. After a
  // reload it therefore keeps it, although "all" is stored by then.
  await startAgain({ meanwhile: () => write('uiState', { listSelection: { live: 'all' } }) });
  expect(UiStateStore.getListSelection('live')).toBe('ptz');
});

test('a window finds what an earlier version has kept for it in one entry', async () => {
  const toText = (selected: string) => JSON.stringify({ listSelection: { live: selected } });
  sessionStorage.clear();
  sessionStorage.setItem('arrangement', JSON.stringify({ sites: [], texts: { uiState: toText('recent') } }));
  // Local storage says "ptz" before both starts, so "recent" can only come from session storage.
  const meanwhile = () => localStorage.setItem('uiState', toText('ptz'));
  // The second start shows that the choice is still there after the first one has read the old
  // entry.
  for (const _start of ['first', 'second']) {
    await startAgain({ meanwhile });
    expect(UiStateStore.getListSelection('live')).toBe('recent');
  }
});

test('a restored backup takes the place of what the window had for itself', async () => {
  PanelActions.setLayout({ id: 'live', layout: LayoutTypes[2] });
  stateContainer.dispatch(filterList('cameras', 'yard'));
  // A reload first, so that the window holds values which it has found in session storage, and not
  // just ones set in this run.
  await startAgain();
  await importBackup({
    panels: { current: view('1x1') },
    container: { list: { cameras: { filter: 'gate' } } },
  });
  const getArrangement = () => [
    PanelStore.getLayout('live').length,
    getListFilter(stateContainer.getState(), 'cameras'),
  ];
  expect(getArrangement()).toEqual([1, 'gate']);
  // Without this second start, a copy left in session storage would go unnoticed: it would bring
  // back the filter "yard" and the old layout.
  await startAgain();
  expect(getArrangement()).toEqual([1, 'gate']);
});

test('a window whose site was deleted while it was closed begins as a new one does', async () => {
  const services = [{ slug: 'gate', enabled: false }];
  // The site has to be stored before the window keeps its selection, so that there is one that can
  // be missing later.
  localStorage.setItem('container', JSON.stringify({ service: { services } }));
  UiStateActions.setListSelection({ id: 'live', selected: 'recent' });
  const meanwhile = (change: object) => () => {
    localStorage.setItem('uiState', JSON.stringify({ listSelection: { live: 'ptz' } }));
    localStorage.setItem('container', JSON.stringify(change));
  };
  // The list grows from gate to gate and mill. A site that was added is no reason to forget, so
  // "recent" stays.
  await startAgain({
    meanwhile: meanwhile({ service: { services: [...services, { slug: 'mill', enabled: false }] } }),
  });
  expect(UiStateStore.getListSelection('live')).toBe('recent');
  // Now the container has no services at all, gate included. What the window kept is dropped, and
  // "ptz" comes from local storage.
  await startAgain({ meanwhile: meanwhile({}) });
  expect(UiStateStore.getListSelection('live')).toBe('ptz');
});

test('a window that deletes a site while another one adds theirs keeps its own lists', async () => {
  const getSites = () => read('container').service.services;
  const mill = { slug: 'mill', url: 'http://mill.example' };
  stateContainer.dispatch(adoptWebService(readWebService({ slug: 'gate', url: 'http://gate.example' })));
  UiStateActions.setListSelection({ id: 'live', selected: 'recent' });
  // The present sites are repeated so that mill lands at index 1. Alone, it would be merged into
  // gate at index 0.
  openOtherWindow()('container', { service: { services: [...getSites(), mill] } });
  // A change of the services is written at once, here before the storage event about mill can be
  // handled. The write must take out gate without losing a site that this window hasn't heard of.
  stateContainer.dispatch(deleteWebService('gate'));
  await expect.poll(getSites).toMatchObject([{ slug: 'mill' }]);

  await startAgain({
    meanwhile: () => localStorage.setItem('uiState', JSON.stringify({ listSelection: { live: 'ptz' } })),
  });
  // Gate is missing at this start too, but this window deleted it itself while it was open, so its
  // selection stays.
  expect(UiStateStore.getListSelection('live')).toBe('recent');
});

test('a window that closes leaves its panels and lists to the next new one', async () => {
  PanelActions.setLayout({ id: 'live', layout: LayoutTypes[2] });
  stateContainer.dispatch(filterList('cameras', 'yard'));
  scrollViewPlace.write('gate/1/|7');
  const write = openOtherWindow();
  write('panels', { current: { ...view('1x1') } });
  write('container', { settings: { preventSleep: 'noSleep' }, list: { cameras: { filter: 'gate' } } });
  localStorage.setItem('liveScrollViewCamera', 'mill/1/|3');
  // The setting has to be taken over first; after that, the write at the end must not put back an
  // older one.
  await expect.poll(() => stateContainer.getState().settings.preventSleep).toBe('noSleep');

  // A page that goes away gets no later turn, so everything has to be written within this event.
  // That is why the expectations below read at once and don't poll.
  dispatchEvent(new PageTransitionEvent('pagehide'));
  expect(read('panels').current).toMatchObject({ size: LayoutTypes[2]?.length });
  expect(read('container')).toMatchObject({
    settings: { preventSleep: 'noSleep' },
    list: { cameras: { filter: 'yard' } },
  });
  expect(localStorage.getItem('liveScrollViewCamera')).toBe('gate/1/|7');
});

test('the scroll view has its own place in each window', () => {
  scrollViewPlace.write('gate/1/|7');
  localStorage.setItem('liveScrollViewCamera', 'mill/1/|3');
  expect(scrollViewPlace.read()).toBe('gate/1/|7');
  forgetRun();
  // Local storage still has the place of the other window, but reading doesn't fall back on it. A
  // new window gets that place when it is opened, as the test with the reloads shows.
  expect(scrollViewPlace.read()).toBe(undefined);
});

test('what two windows change at the same moment stays, be it in one document', async () => {
  ViewActions.updateClientView(view('Ours'));
  // Written a moment before, but by another process of the browser: this one hadn't heard of it yet.
  const newValue = JSON.stringify({ clientViews: [view('Theirs')] });
  // The event alone carries "Theirs", while local storage still holds just "Ours". The window has
  // to join both from the event's text and write the result back.
  dispatchEvent(new StorageEvent('storage', { key: 'views', newValue }));
  await expect.poll(viewNames).toEqual(['Theirs', 'Ours']);
  expect(storedViewNames()).toEqual(viewNames());

  const write = openOtherWindow();
  write('settings', { video: { quality: 3 } });
  SettingsActions.updateCameraListThumbnailEnabled(false); // before this window has heard of the other's change
  await expect.poll(SettingsStore.getImageQuality).toBe(3);
  expect(SettingsStore.getCameraListThumbnailEnabled()).toBe(false);
  expect(read('settings')).toMatchObject({
    video: { quality: 3 },
    display: { thumbnails: { cameras: false } },
  });
});

test('what a later version has set in another window outlives a change in this one, secrets included', async () => {
  stateContainer.dispatch(adoptWebService(readWebService({ slug: 'gate', url: 'http://gate.example' })));
  const write = openOtherWindow();
  const vault = await findBrowserCredentials();
  // The password goes into the vault before a document names it, since the other order would leave
  // a reference that leads nowhere for a moment.
  await vault?.put('container.later', 'open sesame');
  const [gate] = read('container').service.services;
  const relay = { username: 'ann', password: { credential: 'container.later' } };
  write('container', { service: { services: [{ ...gate, relay }] }, settings: { preventSleep: 'noSleep' } });
  write('views', { clientViews: [view('Yard'), view('Gate')], folders: { Yard: 'outside' } });
  await expect.poll(() => stateContainer.getState().settings.preventSleep).toBe('noSleep');
  await expect.poll(viewNames).toEqual(['Yard', 'Gate']);

  stateContainer.dispatch(changeWebService('gate', (service) => ({ ...service, name: 'Main gate' })));
  ViewActions.removeClientView('Gate');
  ViewActions.updateClientView(view('Mill'));
  // The vault works asynchronously. Reading it sooner could miss that the password was removed
  // after the change.
  await credentials.settled();
  // `toEqual` compares the whole service: the new name is there, and `relay` has come through the
  // change untouched.
  expect(read('container').service.services).toEqual([{ ...gate, name: 'Main gate', relay }]);
  expect(Object.values((await vault?.readAll()) ?? {})).toContain('open sesame');
  expect(read('views')).toMatchObject({ folders: { Yard: 'outside' } });
  expect(storedViewNames()).toEqual(viewNames());
});

test('a window that slept takes over all that it has missed as soon as it is seen again', async () => {
  ViewActions.updateClientView(view('Ours'));
  localStorage.setItem('views', JSON.stringify({ clientViews: [view('Theirs')] })); // no event tells of it
  // This event names no key and brings no text, unlike a storage event, so the window has to look
  // at the stored documents themselves.
  document.dispatchEvent(new Event('visibilitychange'));
  await expect.poll(viewNames).toContain('Theirs');
  // One more change makes the window write: what it stores then must agree with what it shows,
  // without bringing back the removed view.
  ViewActions.removeClientView('Theirs');
  expect(storedViewNames()).toEqual(viewNames());
});

test('a change that finds no room is stored as soon as there is some, beside what another window has set', async () => {
  const write = openOtherWindow();
  // Replaces the method on this page's prototype, so the write of the next change fails as it does
  // when storage is full.
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError');
  });
  SettingsActions.updateImageQuality(3);
  full.mockRestore();
  // This document lacks the quality, because it never got stored. Taking it over must not set the
  // quality back, and must store it beside the new thumbnail setting.
  write('settings', { display: { thumbnails: { cameras: false } } });
  await expect.poll(SettingsStore.getCameraListThumbnailEnabled).toBe(false);
  expect(SettingsStore.getImageQuality()).toBe(3);
  expect(read('settings')).toMatchObject({
    video: { quality: 3 },
    display: { thumbnails: { cameras: false } },
  });
});

test('a recorder that waits for a log-in here stays in use where somebody has logged in to it', async () => {
  const { service, userData } = createService({ slug: 'k3', url: 'http://gate.example', protocol: 'http' });
  ServiceActions.addService({ service, userData });
  const server = new KZWEB2.Server(service, 'Gate', '1');
  ServiceActions.fetchServersSuccess(service, [server]);
  const servers = [
    { serverKey: 'k3/1/', enabled: true, listedName: 'Gate', loginType: 3, hasOwnLogin: true },
  ];
  openOtherWindow()('servers', { servers });
  // What this window would store equals what the other one wrote, though its own status is still
  // `loginRequired`. Otherwise its next write would spoil the log-in that works over there.
  await expect.poll(() => ServerStore.toStorageData()).toEqual({ servers });
  expect(getServerStatus(server)).toBe(ConnectionTypes.loginRequired);
});

/** Ann or somebody else logs in to a recorder that has copies of its cameras in a cloud. */
function searchCloud(loginType: ServerLoginType) {
  const { server } = connectRecorder(Permission.search.cameras);
  ServerActions.updateServerSettings({ server, loginType, username: 'ann', password: 'own' });
  copyToCloud(server);
  // The offers are counted after this, so the copies have to stay on offer without a connection to
  // the recorder.
  ServerActions.disconnectServer(server);
}

/** How many copies are offered, whether they can be played, and whether the menu has a search. */
const getOffers = () => {
  const copies = CameraStore.getCameras();
  const mayAnything = PermissionsStore.getAppPermissions().getPermissions().length > 0;
  return [copies.length, findArchiveTarget(copies) !== undefined, mayAnything];
};

test.each([
  { to: 'with a log-in of its own', loginType: ServerLoginTypes.explicit, offers: [0, false, false] },
  { to: 'that is open to all', loginType: ServerLoginTypes.none, offers: [6, true, true] },
])('the next user of the browser is offered $offers of the cloud of a recorder $to', async (recorder) => {
  searchCloud(recorder.loginType);
  expect(getOffers()).toEqual([6, true, true]);
  // A new window has nothing in session storage, so it shows what was left in local storage for
  // whoever comes next.
  await startAgain({ isNew: true });
  expect(getOffers()).toEqual(recorder.offers);
});

test('what an earlier version has stored of the cloud of one user is offered to nobody', async () => {
  searchCloud(ServerLoginTypes.none);
  const write = openOtherWindow();
  // Changes the log-in type of the first recorder and nothing else. The cloud data stored for an
  // open recorder now stands beside one that needs a log-in, and the start has to drop it.
  const lockRecorder = () => write('servers', { servers: [{ loginType: ServerLoginTypes.explicit }] });
  await startAgain({ isNew: true, meanwhile: lockRecorder });
  expect(getOffers()).toEqual([0, false, false]);
});

test('a window goes on to search the cloud of its user whatever another one writes', async () => {
  searchCloud(ServerLoginTypes.explicit);
  const write = openOtherWindow();
  write('archive', { targets: [{ id: 1, serverKey: 'k9/1/' }] });
  write('cameras', { archiveCameras: [{ id: 'a_1', key: 'k9/1/|1', serverKey: 'k9/1/', targetId: 1 }] });
  write('permissions', { archives: [{ serverKey: 'k9/1/', permissions: [] }] });
  // Seven are the six copies of this user's cloud and the one camera that the other window adds.
  await expect.poll(getOffers).toEqual([7, true, true]);
  // The permissions were written last and grant nothing. The offers are counted once more after
  // they have come, to show that they take nothing away from this user.
  await expect.poll(() => PermissionsStore.getArchivePermissions('k9/1/')).toBeDefined();
  expect(getOffers()).toEqual([7, true, true]);
});

test('panels and log-ins stay with their recorders where another window has heard first that all have other numbers', async () => {
  const service = addService('http://gate.example', { slug: 'k3' });
  const [gate, mill] = ['1', '2'].map((id) => listRecorder(service, id));
  // The serial number stays with a recorder when its id changes, which gives something to
  // recognise it by.
  const servers = ServerStore.getServersForService(service).map((server) =>
    Object.assign(server, { detailInfo: { serialNo: `G-${server.id}` } }),
  );
  ServiceActions.fetchServersSuccess(service, servers);
  PanelActions.setCamera({ id: 'live', slot: 0, camera: gate?.camera(3) });
  for (const [username, server] of Object.entries({ ann: gate?.server, bob: mill?.server })) {
    const login = { loginType: ServerLoginTypes.explicit, username, password: 'own' };
    if (server) ServerActions.updateServerSettings({ server, ...login });
  }

  const write = openOtherWindow();
  // The merge exchanges just the ids: the first recorder, so far "1", becomes "2" and keeps its
  // other stored members, and the second one becomes "1".
  write('services', { services: [{ recorders: [{ id: '2' }, { id: '1' }] }] });
  write('servers', { servers: [{ serverKey: 'k3/2/' }, { serverKey: 'k3/1/' }] });
  const getNames = () => {
    const { 'k3/1/': first, 'k3/2/': second } = ServerStore.getState().userData;
    return [first?.username, second?.username];
  };
  // Ann's log-in was under `k3/1/` and moves with her recorder to `k3/2/`, while Bob's goes the
  // other way.
  await expect.poll(getNames).toEqual(['bob', 'ann']);
  // Nobody wrote the panels, so this window itself has to point the camera in the first slot to
  // the new key.
  expect(PanelStore.getStoredLiveView().items[0]?.serverKey).toBe('k3/2/');
});

test('a web service comes with its password, changes and goes in all windows', async () => {
  const write = openOtherWindow();
  const vault = await findBrowserCredentials();
  const save = async (id: string, password: string) => {
    // The vault comes first: the other window's document may be read as soon as it is written, and
    // its password must be there by then.
    await vault?.put(id, password);
    const auth = { enabled: true, username: 'ann', password: { credential: id } };
    write('container', { service: { services: [{ slug: 'k3', url: 'https://gate.example', auth }] } });
  };
  const getPassword = () =>
    ServiceStore.getServices().map((service) => ServiceStore.getUserData(service)?.authPassword);

  await save('container.a', 'open sesame');
  await expect.poll(getPassword).toEqual(['open sesame']);
  await save('container.b', 'other');
  await expect.poll(getPassword).toEqual(['other']);

  stateContainer.dispatch(filterList('cameras', 'gate'));
  // How lists look counts as not urgent in `keepContainer`, so this write comes about a second
  // after the change.
  await expect.poll(() => read('container').list.cameras?.filter).toBe('gate');
  await credentials.settled();
  // No document names `container.a` any more, so its password has gone from the vault and only the
  // newer one is left.
  expect(Object.values((await vault?.readAll()) ?? {})).toEqual(['other']);

  const { service, ...others } = read('container');
  // Removed from this page, which gets no event of its own writes. From the frame, it would look
  // like a reset to `followResets`. It has to go because merging an empty list would leave the
  // service in place.
  localStorage.removeItem('container');
  write('container', { ...others, service: { services: [] } });
  await expect.poll(getPassword).toEqual([]);
});
