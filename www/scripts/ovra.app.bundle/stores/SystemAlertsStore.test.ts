/*
 * Checks which alerts the store shows and what makes them go: errors of web services and
 * recorders, outdated web services, release notes, and the offer of a new application. Failures,
 * successes and versions are reported through actions, and the getters and the stored document are
 * read afterwards. Dismissal is followed through a restart, a reset and newer versions, since some
 * alerts have to remember it and others don't.
 */
import { expect, onTestFinished, test } from 'vitest';
import { addService } from '../../../../test/browser/addService';
import { startFakePhone } from '../../../../test/browser/fakePhone';
import { startInstallation } from '../../../../test/browser/installation';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import ServerActions from '../actions/ServerActions';
import ServiceActions from '../actions/ServiceActions';
import SystemAlertsActions from '../actions/SystemAlertsActions';
import ViewActions from '../actions/ViewActions';
import { OemContent } from '../libs/OemContent';
import { AddressType } from '../types/AddressType';
import { ServerLoginTypes } from '../types/ServerLoginTypes';
import SystemAlertsStore from './SystemAlertsStore';

const { dismissAll, addConfigAlert, loadStorageData } = SystemAlertsActions;

/**
 * One inner list for each alert, so the order of alerts and that of the errors within them are
 * both compared.
 */
const getErrors = () =>
  SystemAlertsStore.getConfigAlerts().map(({ errors }) => errors.map(({ description }) => description));

/** A web service with two recorders, whose keys begin alike. */
function createSite() {
  const service = addService('http://gate.example');
  // As `1` is also the beginning of `12`, matching keys by their first characters alone would mix
  // up the errors of the two recorders.
  const [server, other] = ['1', '12'].map((id) => new KZWEB2.Server(service, `Recorder ${id}`, id));
  // Tells the type checker that neither is undefined.
  if (!server || !other) throw new Error('There are two.');
  return { service, server, other, mill: addService('http://mill.example') };
}

type Site = ReturnType<typeof createSite>;

test('a web service has one alert, with the latest error of itself and of each recorder, while it is in use', () => {
  const { service, server, other, mill } = createSite();
  const errors = [
    { service, description: 'old' },
    { service, server, description: 'old' },
    { service, server: other, description: 'cameras' },
    { service: mill, description: 'version' },
    { service, description: 'servers' },
    { service, server, description: 'views' },
  ];
  for (const error of errors) addConfigAlert(error);
  // A newer error of the same origin replaces the old one and goes to the end. So `cameras`, added
  // third, now stands before `servers` and `views`, whose predecessors are gone.
  expect(getErrors()).toEqual([['cameras', 'servers', 'views'], ['version']]);

  // Takes away `views` alone. The alert that remains is expected behind that of the other web
  // service.
  ServerActions.disableServer(server);
  expect(getErrors()).toEqual([['version'], ['cameras', 'servers']]);
  const loginType = ServerLoginTypes.explicit;
  // New settings clear a recorder's errors just as disabling it does, while `servers` stays, being
  // an error of the web service itself.
  ServerActions.updateServerSettings({ server: other, loginType, username: 'ann', password: '' });
  expect(getErrors()).toEqual([['version'], ['servers']]);
  ServiceActions.disableService(service);
  expect(getErrors()).toEqual([['version']]);
});

const { performAddressSelection, fetchAddresses, performExternalAuthLogin } = ServiceActions;
const version = (text: string) => {
  const read = new KZWEB2.ServiceVersion();
  read.populateFromString(text);
  return read;
};
const answerAtAddress = ({ service }: Site) =>
  ServiceActions.performAddressSelectionSuccess(service, {
    address: 'http://gate.example/',
    type: AddressType.external,
  });

// An error names the call that failed, and goes only with a success that settles this call for the
// same web service. An address that answers settles the selection of an address, but not the
// fetching of addresses.
test.each<{ failed: { id: string }; event: string; succeed: (site: Site) => void; isOver: boolean }>([
  { failed: performAddressSelection, event: 'an address answers', succeed: answerAtAddress, isOver: true },
  {
    failed: performAddressSelection,
    event: 'another web service answers',
    // The success belongs to `mill`, so the error of the other web service has to stay.
    succeed: ({ mill }) => ServiceActions.fetchServersSuccess(mill, []),
    isOver: false,
  },
  { failed: fetchAddresses, event: 'an address answers', succeed: answerAtAddress, isOver: false },
  {
    failed: performExternalAuthLogin,
    event: 'the log-in succeeds',
    succeed: ({ service }) => ServiceActions.performExternalAuthLoginSuccess(service),
    isOver: true,
  },
])('an error of $failed.id goes when $event: $isOver', ({ failed, succeed, isOver }) => {
  const site = createSite();
  addConfigAlert({ service: site.service, description: 'failed', call: failed.id });
  succeed(site);
  expect(getErrors()).toEqual(isOver ? [] : [['failed']]);
});

test('each error of a recorder goes with the success of its own call, and the alert with its last error', () => {
  const { service, server, other, mill } = createSite();
  // Both recorders fail in the same call, so only the recorder tells the two errors apart.
  const call = ServerActions.FETCH_CAMERAS;
  for (const failed of [server, other]) {
    addConfigAlert({ service, server: failed, description: failed.name, call });
  }
  addConfigAlert({ service, server, description: 'views', call: ViewActions.fetchViews.id });
  addConfigAlert({ service: mill, description: 'version' });

  // A success of the right recorder in another call clears nothing.
  ServerActions.fetchAudioDevicesSuccess(server, []);
  expect(getErrors()).toEqual([['Recorder 1', 'Recorder 12', 'views'], ['version']]);
  ViewActions.fetchViewsSuccess(server, [], []);
  expect(getErrors()).toEqual([['Recorder 1', 'Recorder 12'], ['version']]);
  // `Recorder 12` failed in this very call, too, but keeps its error until it succeeds itself.
  ServerActions.fetchCamerasSuccess(server, []);
  expect(getErrors()).toEqual([['Recorder 12'], ['version']]);
  // This was the last error, and the alert goes with it instead of staying behind empty.
  ServerActions.fetchCamerasSuccess(other, []);
  expect(getErrors()).toEqual([['version']]);
});

test('an outdated web service that was dismissed stays so, until it has been brought up to date', async () => {
  const { restart } = await startInstallation();
  const service = addService('http://gate.example', { slug: 'gate' });
  const report = (current: string, latest: string) =>
    ServiceActions.setVersion(service, version(current), version(latest));
  const getVersions = () =>
    SystemAlertsStore.getOutOfDateWebServiceAlerts().map((alert) => `${alert.version}`);

  report('24.6.1.0', '24.9.2.0');
  expect(getVersions()).toEqual(['24.06.1.0']);
  SystemAlertsStore.getOutOfDateWebServiceAlerts().forEach(
    SystemAlertsActions.dismissOutOfDateWebServiceAlert,
  );
  await restart();
  // Added again with the same slug, by which stored alerts name their web service.
  addService('http://gate.example', { slug: 'gate' });
  // Both versions are new, but 24.8 is still behind 25.1, so the dismissal from before the restart
  // holds.
  report('24.8.0.0', '25.1.0.0');
  expect(getVersions()).toEqual([]);

  report('25.1.0.0', '25.1.0.0');
  report('25.1.0.0', '25.2.0.0');
  expect(getVersions()).toEqual(['25.01.0.0']);
  ServiceActions.deleteService(service);
  expect(SystemAlertsStore.toStorageData().outOfDateWebService).toEqual([]);
});

test('outdated web services stand oldest first, and count only while they and their latest version are known', () => {
  const entry = (service: string, text?: unknown) => ({ service, version: text, dismissed: false });
  // None of these may show up or stop the loading. The last is well formed, but no web service
  // with its slug has been added.
  const damaged = [null, 7, 'gate', {}, { version: '1.2.3.4' }, { service: 5 }, entry('unknown', '1.0.0.0')];
  // `b` is put before `a` with an equal version, to show that the slug decides between them.
  const outOfDateWebService = [entry('b', '9.1.0.0'), entry('a', '9.1.0.0'), entry('c', null), ...damaged];
  for (const slug of ['a', 'b', 'c']) addService(`http://${slug}.example`, { slug });
  loadStorageData({ outOfDateWebService: [...outOfDateWebService, entry('a', '1.1.0.0')], whatsNew: 'none' });
  // Only the release notes count so far, because the latest version isn't known yet.
  expect(SystemAlertsStore.getNumberOfAlerts()).toBe(1);
  ServiceActions.kzFileInfoRetrieved(version('24.9.2.0'));
  const shown = SystemAlertsStore.getOutOfDateWebServiceAlerts();
  expect(shown.map((alert) => [alert.service, `${alert.version}`])).toEqual([
    ['c', '0.0.0.0'],
    ['a', '9.1.0.0'],
    ['b', '9.1.0.0'],
  ]);
  // Three outdated web services and the release notes make 4. The first `false` leaves out the
  // outdated ones, which gives 1, and the second the release notes, which gives 0.
  expect(SystemAlertsStore.getNumberOfAlerts()).toBe(4);
  expect(SystemAlertsStore.getNumberOfAlerts(false)).toBe(1);
  expect(SystemAlertsStore.getNumberOfAlerts(false, false)).toBe(0);
});

// A dismissal holds only for the version it was stored with: another version, or none, lets the
// release notes appear again. Without an address they aren't offered at all.
test.each([
  { stored: undefined, address: 'https://docs.example', isShown: true },
  {
    stored: { version: OemContent.version, dismissed: true },
    address: 'https://docs.example',
    isShown: false,
  },
  { stored: { version: '23.1.0.0', dismissed: true }, address: 'https://docs.example', isShown: true },
  { stored: { dismissed: true }, address: 'https://docs.example', isShown: true },
  { stored: undefined, address: '', isShown: false },
])('release notes at "$address" are offered after $stored: $isShown', ({ stored, address, isShown }) => {
  const { whatsNew } = OemContent.url;
  // The content object is shared between tests, so its address is put back even if an expectation
  // fails.
  onTestFinished(() => {
    OemContent.url.whatsNew = whatsNew;
  });
  OemContent.url.whatsNew = address;
  loadStorageData({ whatsNew: stored });
  // A missing alert turns into the text `undefined` here.
  expect(`${SystemAlertsStore.getWhatsNewAlert()?.version}`).toBe(isShown ? OemContent.version : 'undefined');
});

test.each([
  { versions: [], isOffered: true },
  { versions: ['24.8.9.9', '', undefined, null, 25, '24.9'], isOffered: false },
  { versions: ['24.8.9.9', '24.09.0.0'], isOffered: true },
])('on a phone, recorders with the versions $versions offer the new application: $isOffered', (site) => {
  const service = addService('http://gate.example');
  startFakePhone();
  loadStorageData({});
  const servers = site.versions.map((text, index) => {
    const server = new KZWEB2.Server(service, 'Gate', `${index}`);
    server.detailInfo = Object.assign(new KZWEB2.ServerDetailInfo(), { version: text });
    return server;
  });
  ServiceActions.fetchServersSuccess(service, servers);
  expect(SystemAlertsStore.getNewAppAlert() !== undefined).toBe(site.isOffered);
  SystemAlertsActions.dismissNewAppAlert();
  expect(SystemAlertsStore.getNewAppAlert()).toBe(undefined);
  // With `true` a dismissed offer is given, too, but still none where the recorders are too old
  // for it.
  expect(SystemAlertsStore.getNewAppAlert(true) !== undefined).toBe(site.isOffered);
});

test('all alerts can be dismissed at once, and a reset brings back those of a new installation', () => {
  startFakePhone();
  const { service, mill } = createSite();
  loadStorageData({});
  for (const outdated of [service, mill]) {
    ServiceActions.setVersion(outdated, version('24.6.1.0'), version('24.9.2.0'));
  }
  addConfigAlert({ service, description: 'failed' });
  expect(SystemAlertsStore.getAlerts().map(({ kind }) => kind)).toEqual([
    'newApp',
    'outOfDate',
    'outOfDate',
    'config',
    'whatsNew',
  ]);

  dismissAll(SystemAlertsStore.getAlerts());
  expect(SystemAlertsStore.getAlerts()).toEqual([]);
  // Outdated web services and release notes stay in the document, marked as dismissed.
  expect(SystemAlertsStore.toStorageData()).toMatchObject({
    outOfDateWebService: [{ dismissed: true }, { dismissed: true }],
    whatsNew: { dismissed: true },
  });
  // Forgets the dismissals and the outdated web services. The phone is still a phone, so the new
  // application is offered again.
  ApplicationActions.resetAllData();
  expect(SystemAlertsStore.getAlerts().map(({ kind }) => kind)).toEqual(['newApp', 'whatsNew']);
  expect(SystemAlertsStore.toStorageData()).toEqual({
    outOfDateWebService: [],
    whatsNew: { version: OemContent.version, dismissed: false },
  });
});
