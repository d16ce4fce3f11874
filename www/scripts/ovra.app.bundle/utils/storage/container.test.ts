/*
 * Checks how the container's state and the flux stores are kept, restored, backed up and reset
 * together. Most tests fill both sides with `configure`, take a snapshot with `readConfiguration`,
 * then restart or import and compare. The stores, the container and local storage are shared by
 * all tests here, so `beforeEach` empties them. Storage is opened only by tests that call `start`;
 * the others work on the state in memory alone.
 */
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import ApplicationActions from '../../actions/ApplicationActions';
import SettingsActions from '../../actions/SettingsActions';
import { appFlux } from '../../libs/appFlux';
import { credentials } from '../../libs/device/credentials';
import { OemContent } from '../../libs/OemContent';
import { PageTypes } from '../../libs/PageTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import { confirmSendStatsDialog, shouldDisplaySendUsageStatsDialog } from '../../stores/container/app';
import { getPageDimensions, setPageDimensions } from '../../stores/container/common';
import { stateContainer } from '../../stores/container/index';
import {
  expandListItems,
  filterList,
  getListFilter,
  getListItemExpanded,
  getListSort,
  rotateListSort,
  toggleExpandListItems,
} from '../../stores/container/list';
import { addWebService } from '../../stores/container/service';
import {
  getAlertsSettings,
  setEnableUsageStats,
  setShowWhatsNewAlerts,
  usageStatsEnabled,
} from '../../stores/container/settings';
import ServerStore from '../../stores/ServerStore';
import ServiceStore from '../../stores/ServiceStore';
import SettingsStore from '../../stores/SettingsStore';
import { generateExportData } from '../backup/ExportUtils';
import { resetAllData } from './container';
import { importStorageData } from './importStorageData';
import { openStorage } from './openStorage';

const ADDRESSES = { lastAddress: { protocol: 'https', hostname: 'gate.example', port: 443 } };

/** Starts the storage as the application does; it ends with the test at the latest. */
async function start() {
  const close = await openStorage();
  onTestFinished(close);
  return close;
}

function configure() {
  stateContainer.dispatch(
    addWebService({
      url: 'https://gate.example',
      name: 'Gate',
      authType: 'qdm',
      passthrough: false,
      username: 'operator',
      password: 'open sesame',
    }),
  );
  // The default is true, so a setting that got lost on the way would show.
  stateContainer.dispatch(setShowWhatsNewAlerts(false));
  stateContainer.dispatch(filterList('cameras', 'door'));
  // The slug is not chosen here, so it is read back from the flux store once the service has
  // arrived there. The address is then matched to the service by it.
  const slug = ServiceStore.getServices()[0]?.slug;
  ApplicationActions.applyRestoreData({ services: { services: [{ slug, ...ADDRESSES }] } });
}

/**
 * Reads from the container as well as from the flux store, so that a comparison notices when only
 * one of them was restored.
 */
function readConfiguration() {
  const [service] = ServiceStore.getServices();
  return {
    name: service?.name,
    password: service && ServiceStore.getUserData(service)?.authPassword,
    stored: ServiceStore.toStorageData(),
    whatsNew: getAlertsSettings(stateContainer.getState()).whatsNew,
    filter: getListFilter(stateContainer.getState(), 'cameras'),
  };
}

beforeEach(async () => {
  // The flux stores and the container have separate states, and each needs its own reset.
  ApplicationActions.resetAllData();
  stateContainer.dispatch(resetAllData());
  await credentials.open();
  localStorage.clear();
});

test('the configuration comes back after a restart, and no secret stands in local storage', async () => {
  const close = await start();
  configure();
  const before = readConfiguration();
  expect(before).toMatchObject({ name: 'Gate', password: 'open sesame', whatsNew: false, filter: 'door' });
  expect(before.stored).toMatchObject({ services: [ADDRESSES] });
  // Spreading local storage gives every key with its text, so the password is looked for in all
  // documents, not just in the container's.
  expect(JSON.stringify({ ...localStorage })).not.toContain('open sesame');

  // Writing has to end before the state is emptied, or the empty state could replace what was
  // stored.
  close();
  appFlux.recycle('ServiceStore');
  stateContainer.dispatch(resetAllData());
  await start();
  expect(readConfiguration()).toEqual(before);
});

test('a backup replaces everything, with the passwords that it was given', async () => {
  await start();
  configure();
  const before = readConfiguration();
  const [open, full] = [await generateExportData(), await generateExportData(true)];
  // Without credentials, the user name has to be missing as well as the password.
  expect(JSON.stringify(open)).not.toMatch(/open sesame|operator/);
  expect(Object.keys(open).slice(-2)).toEqual(['container', 'clientVersion']);

  // Changed after the backups were made, and on another page: the import must undo the setting and
  // lead back to the splash screen.
  SettingsActions.loadStorageData({ video: { quality: 5 } });
  ApplicationActions.changePage(PageTypes.live);
  // The round trip through JSON gives the import what a file would hold, with no objects shared
  // with the running stores.
  stateContainer.dispatch(importStorageData(JSON.parse(JSON.stringify(full))));
  expect(readConfiguration()).toEqual(before);
  expect(SettingsStore.getImageQuality()).not.toBe(5);
  expect(ApplicationStore.getCurrentPageInfo().pageId).toBe(PageTypes.splashScreen);

  stateContainer.dispatch(importStorageData(JSON.parse(JSON.stringify(open))));
  // The backup without secrets replaces the password too: the one restored a moment ago must not
  // linger.
  expect(readConfiguration()).toEqual({ ...before, password: '' });
});

test.each([
  { who: 'has not been asked', answer: undefined },
  { who: 'has declined', answer: false },
  { who: 'has allowed it', answer: true },
])('a backup answers nothing about usage statistics for a user who $who', async ({ answer }) => {
  stateContainer.dispatch(setEnableUsageStats(true));
  expect(JSON.stringify(await generateExportData())).not.toMatch(/isStatsDialogConfirmed|enableUsageStats/);
  stateContainer.dispatch(resetAllData());
  // A user who has not been asked gets neither dispatch, so the dialog is still due after the
  // import.
  if (answer !== undefined) {
    stateContainer.dispatch(setEnableUsageStats(answer));
    stateContainer.dispatch(confirmSendStatsDialog());
  }
  // The backup contradicts the device in each case: it says true for a user who declined or was
  // not asked, and false for one who allowed it. Only the device's own answer can therefore give
  // the expected results.
  const others = { app: { isStatsDialogConfirmed: true }, settings: { enableUsageStats: answer !== true } };
  stateContainer.dispatch(importStorageData({ container: others })); // of an earlier version
  const state = stateContainer.getState();
  expect(usageStatsEnabled(state)).toBe(answer === true);
  expect(shouldDisplaySendUsageStatsDialog(state)).toBe(answer === undefined);
});

test('after a restore the agreement must be accepted again', () => {
  startFakePhone();
  OemContent.eula = 'Do no harm.';
  onTestFinished(() => {
    OemContent.eula = '';
  });
  ApplicationActions.setAcceptedEula(true);
  // The device and the backup both say that the agreement was accepted, and still its page has to
  // come first.
  stateContainer.dispatch(importStorageData({ application: { acceptedEula: true } }));
  expect(ApplicationStore.getCurrentPageInfo().pageId).toBe(PageTypes.eula);
});

// The last one is an object as a backup is, but has none of a backup's sections.
test.each([null, 5, 'text', [], { name: 'Notes', version: '24.09.2.0' }])(
  '%j is no backup, and changes nothing',
  (content) => {
    configure();
    const before = readConfiguration();
    expect(() => stateContainer.dispatch(importStorageData(content))).toThrow();
    expect(readConfiguration()).toEqual(before);
  },
);

test('a backup that fails half-way leaves the configuration as it was', async () => {
  const close = await start();
  configure();
  const before = readConfiguration();
  // Makes the import fail in the middle, when the settings have already changed. Going back to the
  // former quality doesn't set it off again, so the undoing can finish.
  const stop = SettingsStore.listen(() => {
    if (SettingsStore.getImageQuality() === 5) throw new Error('unreadable');
  });
  onTestFinished(stop);

  const backup = { container: {}, settings: { video: { quality: 5 } }, services: {} };
  expect(() => stateContainer.dispatch(importStorageData(backup))).toThrow('unreadable');
  expect(readConfiguration()).toEqual(before);
  // The restart reads from local storage, so the failed import must have left nothing behind there
  // either.
  close();
  await start();
  expect(readConfiguration()).toEqual(before);
});

test('what a backup holds in a wrong form counts as missing', () => {
  const services = [null, 5, {}, { url: 5 }, { url: 'gate.example', slug: 'a/b', auth: 'yes' }];
  stateContainer.dispatch(
    importStorageData({
      container: { service: { services }, settings: 5, list: { cameras: null, views: { sort: 'upwards' } } },
      servers: { servers: [null, 'text', { serverKey: 'k3/1/', credentials: 5, loginType: 99 }] },
      services: { services: 'none' },
    }),
  );
  expect(ServiceStore.getServices().map((service) => service.url())).toEqual(['http://gate.example/']);
  expect(ServiceStore.getServices()[0]?.slug).toMatch(/^\w+$/);
  // Of the three entries only the one with a key remains; its malformed login is dropped, and it
  // counts as switched off.
  expect(ServerStore.toStorageData()).toEqual({ servers: [{ serverKey: 'k3/1/', enabled: false }] });
  expect(getAlertsSettings(stateContainer.getState())).toEqual({ outOfDateWebService: true, whatsNew: true });
  expect(getListSort(stateContainer.getState(), 'views')).toBe('normal');
});

test('a list keeps its sort order and its open items', () => {
  // Each round reads before it rotates, so the first value is the initial order, and the fourth
  // shows that the cycle of three starts again.
  const sorts = [0, 1, 2, 3].map(() => {
    const sort = getListSort(stateContainer.getState(), 'views');
    stateContainer.dispatch(rotateListSort('views'));
    return sort;
  });
  expect(sorts).toEqual(['normal', 'alphabetical', 'reverseAlphabetical', 'normal']);

  // Every plain object inherits a member called 'constructor', so a careless lookup would report
  // that item as open from the start.
  const open = () =>
    ['a', 'b', 'constructor'].filter((key) => getListItemExpanded(stateContainer.getState(), 'views', key));
  stateContainer.dispatch(toggleExpandListItems('views', ['a']));
  // Expanding is no toggle: 'a' is open already and stays so, while 'b' joins it. The toggle after
  // this closes 'b' and opens 'constructor'.
  stateContainer.dispatch(expandListItems('views', ['a', 'b']));
  expect(open()).toEqual(['a', 'b']);
  stateContainer.dispatch(toggleExpandListItems('views', ['b', 'constructor']));
  expect(open()).toEqual(['a', 'constructor']);
});

test('the measured page is known, and kept nowhere', async () => {
  await start();
  // The arguments are x, y, width and height, so 0 becomes `left` and 56 becomes `top`.
  stateContainer.dispatch(setPageDimensions(new DOMRect(0, 56, 390, 788)));
  expect(getPageDimensions(stateContainer.getState())).toEqual({ top: 56, left: 0, width: 390, height: 788 });
  // Changes something that is kept, so that the container's document gets written and there is a
  // text to look into.
  stateContainer.dispatch(setShowWhatsNewAlerts(false));
  expect(JSON.parse(localStorage.getItem('container') ?? '')).not.toHaveProperty('common');
});

test('typing into a filter writes nothing until it rests, or until the application is put aside', async () => {
  await start();
  const readFilter = () => JSON.parse(localStorage.getItem('container') ?? '{}').list?.cameras?.filter;
  stateContainer.dispatch(filterList('cameras', 'do'));
  stateContainer.dispatch(filterList('cameras', 'dock'));
  // Has to follow the dispatches directly, before the pause in typing is long enough for a write.
  expect(readFilter()).toBe(undefined);
  await expect.poll(readFilter).toBe('dock');

  stateContainer.dispatch(filterList('cameras', 'gate'));
  ApplicationActions.setRunState(true);
  // Read without polling: being put aside must write at once, as the application may not get
  // another chance.
  expect(readFilter()).toBe('gate');
  ApplicationActions.setRunState(false);
});
