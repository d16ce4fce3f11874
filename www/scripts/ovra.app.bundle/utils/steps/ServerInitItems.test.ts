/*
 * Checks when the steps of ServerInitItems want to run for a recorder, which of them goes first,
 * what a log-in sends and what the user hears of a failure. Most tests bring the stores into a
 * state with success and error actions and then ask newly made steps whether they are wanted. The
 * tests of failures start a demo web service instead and send one step through a real queue. The
 * steps read the stores, so a recorder has to be listed, and for fetches logged in to, before they
 * are asked.
 */
import { expect, onTestFinished, test } from 'vitest';
import { addService } from '../../../../../test/browser/addService';
import { startDemo } from '../../../../../test/browser/demo';
import { nextAction } from '../../../../../test/browser/nextAction';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import { type PageType, PageTypes } from '../../libs/PageTypes';
import APIFetchStore from '../../stores/APIFetchStore';
import { getServerStatus } from '../../stores/aggregators/Server';
import SystemAlertsStore from '../../stores/SystemAlertsStore';
import { ConnectionTypes } from '../../types/ConnectionTypes';
import { flagsOf, Permission, type PermissionFlag } from '../../types/Permission';
import { type ServerLoginType, ServerLoginTypes } from '../../types/ServerLoginTypes';
import { SequenceProcessingQueue } from '../queue/SequenceProcessingQueue';
import type { QueuedItem } from '../queue/SequenceQueueItem';
import * as ServerInitItems from './ServerInitItems';

/**
 * LOGIN_TIMEOUT is a number and could not be called like the rest. getLostResourceKey stays among
 * the fetches, so the exact lists below also prove that it is not wanted there.
 */
const { LOGIN_TIMEOUT: _, establishSession, ...fetches } = ServerInitItems;

/** Whether a step would do something now. */
function isWanted(step: QueuedItem): boolean {
  step.onBefore();
  return step.shouldExecute;
}

/** A recorder that is open to all, alone behind its web service, and therefore in use. */
function listServer(url = 'http://gate.example', permissions = flagsOf()): KZWEB2.Server {
  // The failure tests rely on the default permissions: they run getViews, getGroups and
  // fetchCases, which the table of permissions shows to be left out when their flags are missing.
  const service = addService(url);
  const server = new KZWEB2.Server(service, 'Warehouse', '12', false);
  const granted = new KZWEB2.UserGroupPermissions(permissions);
  server.setPassthroughGroup(new KZWEB2.UserGroup('Passthrough', 0, granted));
  ServiceActions.fetchServersSuccess(service, [server]);
  return server;
}

const logIn = (server: KZWEB2.Server) => ServerActions.performLoginSuccess(server, ServerLoginTypes.none);

/**
 * Steps are made anew for each call, so nothing that an earlier one remembered, such as a failure,
 * has a part in the answer.
 */
const wantedFetches = (server: KZWEB2.Server) =>
  Object.entries(fetches).flatMap(([name, create]) => (isWanted(create(server)) ? [name] : []));

const OPEN_TO_ALL = [
  'getCameras',
  'getAudioDevices',
  'getSoftTriggers',
  'getSecurityIntegrationsDevices',
  'getAnalyticRules',
  'getArchiveTargets',
];

// Views and tours come with either of two flags, and so do groups. Each flag has a row of its own
// to show that it is enough without the other.
test.each<{ allowed: string; permissions: PermissionFlag[]; more: string[] }>([
  { allowed: 'nothing', permissions: [], more: [] },
  { allowed: 'to watch views', permissions: [Permission.live.views], more: ['getViews', 'getTours'] },
  { allowed: 'to search views', permissions: [Permission.search.views], more: ['getViews', 'getTours'] },
  { allowed: 'event monitoring', permissions: [Permission.live.eventMonitor], more: ['getProfiles'] },
  { allowed: 'to watch groups', permissions: [Permission.live.groups], more: ['getGroups'] },
  { allowed: 'to search groups', permissions: [Permission.search.groups], more: ['getGroups'] },
  { allowed: 'to search cases', permissions: [Permission.search.cases], more: ['fetchCases'] },
])('who is allowed $allowed gets $more besides what all get', ({ permissions, more }) => {
  const server = listServer(undefined, permissions);
  // Permissions alone are not enough: before the log-in even an allowed fetch is not wanted.
  expect(wantedFetches(server)).toEqual([]);
  logIn(server);
  expect(wantedFetches(server).sort()).toEqual([...OPEN_TO_ALL, ...more].sort());
});

test('nothing is fetched of a recorder that is off, refuses the log-in, or has been asked already', () => {
  const server = listServer();
  logIn(server);
  // An empty list is an answer too, so a recorder without cameras is not asked for them again.
  ServerActions.fetchCamerasSuccess(server, []);
  expect(wantedFetches(server)).not.toContain('getCameras');
  ServerActions.performLoginError(server, ServerLoginTypes.none);
  expect(wantedFetches(server)).toEqual([]);
  // With the log-in back, being switched off is what holds the fetches back in the last check, and
  // not the error before.
  logIn(server);
  ServerActions.disableServer(server);
  expect(wantedFetches(server)).toEqual([]);
});

test('a step that begins just before its recorder is switched off and on leaves the question to the next run', async () => {
  const server = listServer();
  const step = ServerInitItems.getCameras(server);
  onTestFinished(() => step.clearTimeout());
  step.execute();
  ServerActions.disableServer(server);
  ServerActions.enableServer(server);
  // The listener is there before the action is deferred, so it cannot miss it. Waiting for it
  // gives work that the step has put off a chance to run.
  const turnOver = nextAction(ServerActions.setIsMenuButton);
  ServerActions.setIsMenuButton.defer(true);
  await turnOver;
  // The step has left neither a pending nor a failed call behind, either of which could keep a
  // later run from asking as if for the first time.
  expect(APIFetchStore.getAPIFetchStates(server)).toEqual({});
});

test.each([
  { step: 'getAnalyticRules', last: [19, 7] },
  { step: 'getArchiveTargets', last: [9, 6, 9000] },
] as const)('a web service that is too old for it is left alone by $step', ({ step, last }) => {
  const server = listServer();
  logIn(server);
  // The numbers are spread into the constructor: [9, 6, 9000] becomes ServiceVersion(9, 6, 9000),
  // with which archive targets are still not wanted. Both steps are in OPEN_TO_ALL, so after the
  // log-in it is the version that makes the difference.
  const version = new KZWEB2.ServiceVersion(...last);
  ServiceActions.setVersion(server.service, version, version);
  expect(wantedFetches(server)).not.toContain(step);
});

test.each([
  { step: 'getCameras', path: 'cameralist.web', what: 'cameras' },
  { step: 'getAudioDevices', path: 'audio.web', what: 'audio devices' },
  { step: 'getViews', path: 'viewlist.web', what: 'views' },
  { step: 'getTours', path: 'tour.web', what: 'tours' },
  { step: 'getProfiles', path: 'eventmonitoring.web/profiles', what: 'event monitor profiles' },
  { step: 'getGroups', path: 'groups.web', what: 'groups' },
  { step: 'getSoftTriggers', path: 'trigger.web', what: 'soft triggers' },
  {
    step: 'getSecurityIntegrationsDevices',
    path: 'securityintegrations.web/devices',
    what: 'security integrations devices',
  },
  { step: 'getAnalyticRules', path: 'analyticrules.web', what: 'analytic rules' },
  { step: 'getArchiveTargets', path: 'archivetargets.web', what: 'archive targets' },
  { step: 'fetchCases', path: 'bookmark.web/cases', what: 'cases' },
] as const)('the user is told when the $what cannot be fetched', async ({ step, path, what }) => {
  const demo = await startDemo();
  await demo.answer(path, { status: 500 });
  const server = listServer(demo.url);
  logIn(server);

  const queue = new SequenceProcessingQueue();
  onTestFinished(() => queue.cleanup());
  queue.enqueue([fetches[step](server)]);
  queue.init(5);
  await expect.poll(() => queue.empty()).toBe(true);
  const [alert] = SystemAlertsStore.getConfigAlerts();
  expect(alert?.errors).toMatchObject([{ server, description: `An error occurred while fetching ${what}.` }]);
  // A fetch that failed is not repeated before the queue is empty.
  expect(await demo.requests(path)).toHaveLength(1);
});

test.each([
  {
    what: 'is too old to know of doors has none',
    onTheWay: [],
    errors: 0,
    status: ConnectionTypes.connected,
  },
  {
    what: 'is behind a proxy that lets nothing through has failed',
    onTheWay: ['getServerList'] as const,
    errors: 1,
    status: ConnectionTypes.connectedWithErrors,
  },
])('a web service that $what', async ({ onTheWay, errors, status }) => {
  const demo = await startDemo();
  // The devices get this same answer in both rows. What tells an old web service from a blocked
  // one is whether the list of recorders can still be had.
  const nothingHere = { status: 404, type: 'text/html', body: '<h1>Not Found</h1>' };
  await demo.answer(KZWEB2.urls.securityIntegrationDevices, nothingHere);
  for (const name of onTheWay) await demo.answer(KZWEB2.urls[name], nothingHere);
  const server = listServer(demo.url);
  logIn(server);

  const queue = new SequenceProcessingQueue();
  onTestFinished(() => queue.cleanup());
  queue.enqueue([fetches.getSecurityIntegrationsDevices(server)]);
  queue.init(5);
  await expect.poll(() => queue.empty()).toBe(true);
  expect(SystemAlertsStore.getConfigAlerts()).toHaveLength(errors);
  expect(getServerStatus(server)).toBe(status);
});

test.each<{ page: PageType; first: string }>([
  { page: PageTypes.live, first: 'audio devices, cameras, rules' },
  { page: PageTypes.cameras, first: 'cameras, audio devices, rules' },
  { page: PageTypes.views, first: 'cameras, audio devices, rules' },
  { page: PageTypes.pushNotifyRules, first: 'rules, audio devices, cameras' },
])('on the page $page the order is $first', ({ page, first }) => {
  const server = listServer();
  // The step looks up the current page each time its priority is asked for, so the page has to
  // change before the sort.
  ApplicationActions.changePage(page);
  const { getAudioDevices, getCameras, getAnalyticRules } = fetches;
  // The sort is stable, so equals stay as written here. On the live page all three have priority 0
  // and keep this order; on the views page cameras have 2 and move ahead of the other two.
  const order = Object.entries({
    'audio devices': getAudioDevices(server),
    cameras: getCameras(server),
    rules: getAnalyticRules(server),
  }).sort(([, one], [, other]) => other.priority() - one.priority());
  expect(order.map(([what]) => what).join(', ')).toBe(first);
});

test.each<{ name: string; loginType: ServerLoginType; credentials: string[] }>([
  { name: 'its own credentials', loginType: ServerLoginTypes.explicit, credentials: ['guard', 'door'] },
  { name: 'the defaults', loginType: ServerLoginTypes.serviceDefault, credentials: ['operator', 'sesame'] },
  { name: 'what the web service keeps', loginType: ServerLoginTypes.auto, credentials: [] },
  { name: 'nothing', loginType: ServerLoginTypes.none, credentials: [] },
])('a recorder is logged in to with $name', ({ loginType, credentials }) => {
  const server = listServer();
  // Both the defaults and the recorder's own credentials are stored in each row, so it is
  // loginType that decides between them. They have to be there before establishSession, which puts
  // the log-in together as it makes the step.
  const userData = { useDefaultCredentials: true, defaultUsername: 'operator', defaultPassword: 'sesame' };
  ServiceActions.setUserData({ service: server.service, userData });
  ServerActions.updateServerSettings({ server, username: 'guard', password: 'door', loginType });
  expect(establishSession(server).params).toEqual([server, loginType, ...credentials]);
});

test.each([
  { what: 'password of its own', loginType: ServerLoginTypes.explicit },
  { what: 'default password', loginType: ServerLoginTypes.serviceDefault },
])('a recorder without the $what is sent none, and waits for the user', ({ loginType }) => {
  const server = listServer();
  ServerActions.updateServerSettings({ server, username: 'guard', password: '', loginType });
  // The status loginRequired makes getLoginState answer 'refused', and without lookForLost a step
  // is wanted on 'failed' only.
  expect(isWanted(establishSession(server))).toBe(false);
  expect(getServerStatus(server)).toBe(ConnectionTypes.loginRequired);
});

test('a log-in that is there or on its way is enough', () => {
  const server = listServer();
  // A new step is made for each question. The first is wanted though nobody has asked yet, so a
  // log-in that was never tried has to count as 'failed' as well.
  const isOpened = () => isWanted(establishSession(server));
  expect(isOpened()).toBe(true);
  ServerActions.performLogin(server, ServerLoginTypes.none);
  expect(isOpened()).toBe(false);
  logIn(server);
  expect(isOpened()).toBe(false);
  ServerActions.performLoginError(server, ServerLoginTypes.none);
  expect(isOpened()).toBe(true);
});
