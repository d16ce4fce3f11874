/*
 * Checks which steps of ServiceInitItems a web service gets in a given condition, and which alerts
 * the user sees once they have run. The first table fires events at a service and only asks the
 * steps whether they are wanted; the later tests run them through a queue, mostly against a demo
 * web service. Events come before the steps are made, because executeAuthLogin reads the stored
 * log-in at that moment.
 */
import { expect, onTestFinished, test } from 'vitest';
import type { Answer, DemoOptions } from '../../../../../demo/steering';
import { addService } from '../../../../../test/browser/addService';
import { startDemo } from '../../../../../test/browser/demo';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import * as KZWEB2 from '../../../api-v2';
import ServiceActions from '../../actions/ServiceActions';
import StartupActions from '../../actions/StartupActions';
import ServerStore from '../../stores/ServerStore';
import ServiceStore from '../../stores/ServiceStore';
import SystemAlertsStore from '../../stores/SystemAlertsStore';
import { lookForService } from '../lookForService';
import { SequenceProcessingQueue } from '../queue/SequenceProcessingQueue';
import type { QueuedItem } from '../queue/SequenceQueueItem';
import * as ServiceInitItems from './ServiceInitItems';

/**
 * The first table calls whatever the module exports with a service, so a new export has to be a
 * function that makes a step, and shows up in the expected names if it is wanted.
 */
const steps = ServiceInitItems;

/** What a web service has gone through before the steps are made. */
type Event = (service: KZWEB2.Service) => void;

const isSilent: Event = (service) => ServiceActions.performAddressSelectionError(service, 'silent');
const isOld: Event = (service) => {
  const version = new KZWEB2.ServiceVersion(19, 4);
  ServiceActions.setVersion(service, version, version);
};
const isFound: Event = (service) =>
  ServiceActions.performAddressSelectionSuccess(service, {
    address: 'https://relay.example/',
    type: 'relay',
  });
const wantsLogin: Event = ({ auth }) => {
  auth.type = KZWEB2.serviceAuthTypes.qdm;
};
const hasLogin: Event = (service) =>
  ServiceActions.setUserData({ service, userData: { authUsername: 'operator', authPassword: 'sesame' } });
/**
 * After this getServers drops out, as it alone checks whether the log-in call has failed. The
 * resource key is still asked for and the log-in tried again, since a stored log-in is there.
 */
const refusesLogin: Event = (service) =>
  ServiceActions.performExternalAuthLoginError(service, new KZWEB2.ResponseStatus(false));

const OPEN_STEPS = 'getAddresses getAuthType getResourceKey getFCMCapability getServers';

test.each<{ web: string; events: Event[]; runs: string }>([
  { web: 'is new', events: [], runs: OPEN_STEPS },
  { web: 'is silent', events: [isSilent], runs: '' },
  { web: 'was silent, and is found', events: [isSilent, isFound], runs: OPEN_STEPS },
  {
    web: 'has no resource key',
    events: [ServiceActions.fetchResourceKeyError],
    runs: OPEN_STEPS,
  },
  {
    web: 'knows of no log-in types',
    events: [ServiceActions.fetchExternalAuthTypeError],
    runs: OPEN_STEPS,
  },
  {
    web: 'keeps its addresses to itself',
    events: [wantsLogin, hasLogin, ServiceActions.fetchAddressesError],
    runs: `${OPEN_STEPS} executeAuthLogin`,
  },
  {
    web: 'is too old to know its addresses',
    events: [isOld],
    runs: 'getAuthType getResourceKey getFCMCapability getServers',
  },
  { web: 'waits for a log-in', events: [wantsLogin], runs: 'getAddresses getAuthType' },
  { web: 'has got its log-in', events: [wantsLogin, hasLogin], runs: `${OPEN_STEPS} executeAuthLogin` },
  {
    web: 'has refused its log-in',
    events: [wantsLogin, hasLogin, refusesLogin],
    runs: 'getAddresses getAuthType executeAuthLogin getResourceKey getFCMCapability',
  },
])('a web service that $web gets the steps it can use', ({ events, runs }) => {
  startFakePhone();
  const service = addService('http://gate.example');
  for (const happen of events) happen(service);
  const running = Object.entries(steps).filter(([, create]) => {
    const step = create(service);
    step.onBefore();
    return step.shouldExecute;
  });
  // Splitting the empty text of the silent web service gives [''], a list with one empty name; the
  // filter turns it into [].
  expect(running.map(([name]) => name).sort()).toEqual(runs.split(' ').filter(Boolean).sort());
});

const { getAddresses, getAuthType, executeAuthLogin, getServers } = steps;
/**
 * The log-in stands before getServers, which is not wanted while a log-in is missing or has
 * failed.
 */
const inOrder = [getAddresses, getAuthType, executeAuthLogin, getServers];

async function run(...items: readonly QueuedItem[]): Promise<void> {
  const queue = new SequenceProcessingQueue();
  onTestFinished(() => queue.cleanup());
  queue.enqueue(items);
  queue.init(5);
  await expect.poll(() => queue.empty()).toBe(true);
}

const getAlerts = () =>
  SystemAlertsStore.getConfigAlerts().flatMap(({ errors }) => errors.map(({ description }) => description));

// Addresses and log-in types may fail without an alert, as their steps explain nothing. The name
// in 'Gate Authentication required' is the one given to addService below, put in place of {0}.
test.each<{ web: string; options?: DemoOptions; answers?: Record<string, Answer>; alert?: string }>([
  { web: 'answers everything' },
  {
    web: 'does not answer',
    answers: { '*': { fault: 'drop' } },
    alert: expect.stringContaining('Unable to connect to the web service.'),
  },
  {
    web: 'has no version',
    answers: { 'version.web': { body: 'Hello' } },
    alert: expect.stringContaining('Unable to connect to the web service.'),
  },
  {
    web: 'is too old',
    options: { version: '7.5.9.9', anyOrigin: true },
    alert: 'Unable to connect to an unsupported web service version.',
  },
  { web: 'keeps its addresses to itself', answers: { 'addresses.web': { status: 500 } } },
  { web: 'has no log-in types', answers: { 'auth.web': { status: 404 } } },
  { web: 'wants a log-in', options: { serviceLogin: 'qdm' }, alert: 'Gate Authentication required' },
  {
    web: 'names no recorders',
    answers: { 'serverlist.web': { status: 500 } },
    alert: 'An error occurred while fetching servers.',
  },
])('a web service that $web raises the alert $alert', async ({ options, answers = {}, alert }) => {
  const demo = await startDemo(options);
  for (const [path, answer] of Object.entries(answers)) await demo.answer(path, answer);
  const service = addService(demo.url, { name: 'Gate' });
  // This decides whether the service is cut off. If it is, getServers is not wanted either and
  // cannot add an alert of its own to the first.
  await lookForService(service);
  await run(...inOrder.map((create) => create(service)));
  expect(getAlerts()).toEqual(alert ? [alert] : []);
});

test('once the start is over, a missing log-in is no news', async () => {
  const service = addService('http://gate.example');
  wantsLogin(service);
  // The step raises its alert only while the start is not over, and it checks that when it runs,
  // not when it is made.
  StartupActions.endStartup();
  await run(executeAuthLogin(service));
  expect(getAlerts()).toEqual([]);
});

test('a web service that was entered by the address of its relay is known to be reached that way', async () => {
  const demo = await startDemo({ throughRelay: true, recorders: ['depot', 'warehouse'] });
  const service = addService(demo.url);
  await run(getAddresses(service), getServers(service));
  // The queue does not wait for getAddresses, which has isAwaited set to false, so it may be empty
  // before the type of the address is known.
  await expect.poll(() => ServiceStore.getAddressType(service)).toBe('relay');
  const slow = ServerStore.getServers().filter(ServerStore.isRelayThrottled);
  // Of the two recorders one is throttled, which shows that the relay does not slow down each
  // recorder behind it.
  expect(slow.map(({ name }) => name)).toEqual(['Harbour Depot']);
});
