/*
 * Drives taps on gate and door locks against a demo recorder and checks three things: which
 * requests reach it, what the user is told, and when a tap stops waiting or being busy. A test
 * starts the devices, then holds, spoils or delays an answer, taps, and polls the stores and the
 * recorder's list of requests until they agree. Ten-second limits are crossed on a fake clock that
 * has to be in place before the tap or log-in whose limit is measured. The stores are shared by
 * all the tests, so dialogs are answered after each one. Some locks need just the recorder, while
 * those of the device "doors" ask for a log-in of their own first.
 */
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { nextTurn } from '../../../../../test/browser/connectedSite';
import {
  getDevice,
  getSensor,
  listToldSensors,
  logInToDevice,
  startSecurityDevices,
} from '../../../../../test/browser/securityDevices';
import { sleepThrough } from '../../../../../test/browser/sleepThrough';
import { watchLog } from '../../../../../test/browser/watchLog';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import SecurityIntegrationsActions from '../../actions/SecurityIntegrationsActions';
import ServerActions from '../../actions/ServerActions';
import { PageTypes } from '../../libs/PageTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import { isLoggedIn } from '../../stores/aggregators/Server';
import SecurityIntegrationsStore from '../../stores/SecurityIntegrationsStore';
import TapStore from '../../stores/TapStore';
import { repeat } from '../repeat';

const { performSensorAction } = SecurityIntegrationsActions;
const { unlock, lock } = KZWEB2.securityIntegrationsSensorAction;
const { unlocked } = KZWEB2.securityIntegrationsSensorState;
const path = KZWEB2.urls.securityIntegrationsDeviceSensors;
/**
 * The same path serves to read the sensors and to act on them, so the method has to be given
 * wherever just one of the two is held, answered or counted.
 */
const actions = { path, method: 'POST' };
/**
 * Called on its own below, without the store in front of it, so it has to work without a receiver.
 */
const { isSensorBusy } = SecurityIntegrationsStore;

const getMessage = () => ApplicationStore.getMessageDialogData()?.message;
/**
 * Runs what the dialog does on OK before hiding it. Without an open dialog the first step does
 * nothing.
 */
const answerMessage = () => {
  ApplicationStore.getMessageDialogData()?.onOK?.(undefined);
  ApplicationActions.hideMessageDialog();
};

// Messages can follow one another, so one answer isn't enough. The turn in between lets the next
// one show up before the loop looks again.
afterEach(async () => {
  while (getMessage()) {
    answerMessage();
    await nextTurn();
  }
});

test('a gate is unlocked once, however often it is tapped, until its new state is known', async () => {
  const { demo } = await startSecurityDevices();
  const gate = getSensor('mainGateLock');
  const request = { sensor: gate, action: unlock, duration: 10 };

  // Held so that the first tap is still unanswered when the others come.
  await demo.hold(actions);
  performSensorAction(request);
  // A copy has the same content but is another object, so the repeated tap can't be recognised by
  // identity alone.
  performSensorAction({ ...request });
  // Even the opposite action is dropped here, as the unlocking has already left. Taps that still
  // wait for the recorder behave the other way round: there the last one counts.
  performSensorAction({ sensor: gate, action: lock, duration: 0 });
  await expect.poll(() => TapStore.isOnItsWay(gate)).toBe(true);
  const countActions = async () =>
    (await demo.requests(path)).filter(({ method }) => method === actions.method).length;
  await expect.poll(countActions).toBe(1);
  // Another lock isn't held up by the busy one: its action appears in the final list next to that
  // of the main gate.
  performSensorAction({ sensor: getSensor('sideGateLock'), action: unlock, duration: 0 });

  // Has to be held before the action is released. Otherwise the new state could arrive before the
  // check that the gate stays busy without it.
  await demo.hold({ path, method: 'GET' });
  await demo.release(actions);
  await expect.poll(() => TapStore.isOnItsWay(gate)).toBe(false);
  // The tap is over with the reply to the action, but the gate stays busy until its state has been
  // read again.
  expect(isSensorBusy(gate)).toBe(true);
  await demo.release({ path, method: 'GET' });
  await expect.poll(() => isSensorBusy(gate)).toBe(false);
  await expect.poll(() => gate.status).toContain(unlocked);

  // Three taps on the main gate leave one entry, with the duration of 10 from the first. The
  // locking with duration 0 never gets there.
  const done = (await demo.sensorActions()).map(({ sensor, action, timeout }) => [sensor, action, timeout]);
  expect(done).toEqual([
    [gate.id, unlock, 10],
    [getSensor('sideGateLock').id, unlock, 0],
  ]);
  expect(getMessage()).toBeUndefined();
});

/**
 * Expected where the answer makes it plain that nothing was done: a reply that reports failure, or
 * a status such as 403.
 */
const refusal = 'Unable to perform action on Main Gate Lock';
/**
 * Expected where the outcome stays open: a 500, a 408, a reply that can't be read or doesn't name
 * the outcome, or none at all. In the case of the cut reply the action is in fact carried out, so
 * a plain refusal would mislead.
 */
const silence = 'No answer about Main Gate Lock. The action may have been carried out.';

test.each([
  {
    title: 'the device refuses',
    answer: { body: { success: true, actionSuccessful: false, operationStatus: 5 } },
    message: refusal,
    cause: 'refused by the device, 5',
  },
  {
    title: 'the web service refuses',
    answer: { body: { success: false, errorText: 'No panel' } },
    message: refusal,
    cause: 'No panel',
  },
  {
    title: 'the request is forbidden',
    answer: { status: 403, body: { errorText: 'Not permitted' } },
    message: refusal,
    cause: 'An error occurred. Not permitted (HTTP 403)',
  },
  { title: 'the web service fails', answer: { status: 500 }, message: silence, cause: '(HTTP 500)' },
  { title: 'the web service runs out of time', answer: { status: 408 }, message: silence },
  { title: 'a page comes in place of the reply', answer: { body: '<html></html>' }, message: silence },
  { title: 'the reply leaves the outcome out', answer: { body: { success: true } }, message: silence },
  {
    title: 'the reply is cut off',
    answer: { fault: 'cut', isCarriedOut: true } as const,
    message: silence,
    cause: '(no reply: error)',
  },
])(
  'the user hears it when $title, and can act again; the log says why',
  async ({ answer, message, cause = '' }) => {
    const readLog = await watchLog('SecurityIntegrationActionManager');
    const { demo } = await startSecurityDevices();
    const gate = getSensor('mainGateLock');
    await demo.answer(actions, answer);
    performSensorAction({ sensor: gate, action: unlock, duration: 10 });

    await expect.poll(getMessage).toBe(message);
    await expect.poll(() => isSensorBusy(gate)).toBe(false);
    // The list must hold exactly one entry. Where a case names no cause, the empty default leaves
    // just the part about the lock and the action to be matched.
    expect(await readLog()).toEqual([expect.stringContaining(`${cause} Main Gate Lock action ${unlock}`)]);
  },
);

test('what was refused for want of a log-in is not sent again once the user has left the page', async () => {
  const { demo, depot } = await startSecurityDevices();
  await demo.answer(actions, { status: 401 });
  // Keeps the recorder's log-in open, so that the page can change between the 401 and the moment
  // at which the action could be repeated.
  await demo.hold('login.web');
  ApplicationActions.changePage(PageTypes.doors);
  performSensorAction({ sensor: getSensor('mainGateLock'), action: unlock });
  // The request for a log-in shows that the 401 has arrived. Leaving the page earlier would test a
  // tap that is still on its way.
  await expect.poll(() => demo.requests('login.web')).toHaveLength(1);
  ApplicationActions.changePage(PageTypes.partitions);
  ApplicationActions.changePage(PageTypes.doors); // which doesn't revive it
  // Reports the log-in as done by hand, since the real one is still held.
  ServerActions.performLoginSuccess(depot, 0);
  await expect.poll(getMessage).toBe(refusal);
  const sent = (await demo.requests(path)).filter(({ method }) => method === actions.method);
  // The one request is the one that got the 401, so the log-in has caused no second.
  expect(sent).toHaveLength(1);
});

test('what has had no answer after ten seconds is given up', async () => {
  const { demo } = await startSecurityDevices();
  await demo.answer(actions, { fault: 'silence' });
  // Has to come before the tap, or the limit would run on the real clock and the step of ten
  // seconds wouldn't reach it.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  performSensorAction({ sensor: getSensor('mainGateLock'), action: unlock });
  await nextTurn();
  vi.advanceTimersByTime(10_000);
  vi.useRealTimers();
  await expect.poll(getMessage).toBe(silence);
  // The message alone isn't enough: the request itself has to be given up as well, or it would
  // stay open behind the user's back.
  await expect
    .poll(async () => (await demo.requests(path)).filter(({ isGivenUp }) => isGivenUp))
    .toHaveLength(1);
});

/** Cuts a recorder off. As soon as it is looked for, it is back. */
function loseRecorder(depot: KZWEB2.Server) {
  ServerActions.performLoginError(depot, 0);
  // Reports the recorder as failed until somebody has logged in, and each attempt succeeds at
  // once.
  const repetition = repeat(
    depot,
    () => (isLoggedIn(depot) ? 'known' : 'failed'),
    () => ServerActions.performLoginSuccess(depot, 0),
  );
  repetition.follow();
  // Tests that want the recorder to stay away stop the repetition themselves, so it may be stopped
  // twice.
  onTestFinished(() => repetition.stop());
  return repetition;
}

test('a tap looks for a recorder that was silent, and counts as soon as that is back', async () => {
  const { demo, depot } = await startSecurityDevices();
  loseRecorder(depot);
  performSensorAction({ sensor: getSensor('mainGateLock'), action: unlock });
  performSensorAction({ sensor: getSensor('frontDoorLock'), action: unlock });
  // The list has to match in length, too: the front door, tapped just as early, isn't sent,
  // because its device asks for a log-in first.
  await expect.poll(() => demo.sensorActions()).toMatchObject([{ sensor: getSensor('mainGateLock').id }]);
  await expect.poll(SecurityIntegrationsStore.getCurrentLoginRequest).toBe(getDevice('doors'));
  expect(getMessage()).toBeUndefined();
});

test('of several taps that wait for the recorder, the last one counts, and the same one again adds nothing', async () => {
  const { demo, depot } = await startSecurityDevices();
  // Stopped at once, so that the taps can't bring the recorder back and the test decides when it
  // returns.
  loseRecorder(depot).stop();
  const gate = getSensor('mainGateLock');
  for (const action of [unlock, lock, lock]) {
    performSensorAction({ sensor: gate, action, duration: 0 });
    await nextTurn();
    // A tap that waits for the recorder is on its way, but its sensor isn't busy yet. That leaves
    // room for a later tap to replace it.
    expect([TapStore.isOnItsWay(gate), isSensorBusy(gate)]).toEqual([true, false]);
  }
  ServerActions.performLoginSuccess(depot, 0);
  await expect.poll(() => TapStore.getTap(gate)).toBeUndefined();
  // Of unlock, lock and lock a single lock is sent: the second tap replaces the first, and the
  // third adds nothing to it.
  expect(await demo.sensorActions()).toMatchObject([{ action: lock }]);
  expect(getMessage()).toBeUndefined();
});

test('what leaves as the ten seconds end still has time for its answer', async () => {
  const { demo, depot } = await startSecurityDevices();
  await demo.hold(actions);
  loseRecorder(depot).stop();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const gate = getSensor('mainGateLock');
  performSensorAction({ sensor: gate, action: unlock });
  await nextTurn();
  vi.advanceTimersByTime(9000);
  ServerActions.performLoginSuccess(depot, 0);
  await nextTurn();
  // By now 9,000 + 2,900 = 11,900 ms have passed since the tap, but just 2,900 since the action
  // could leave. With a single limit for both the waiting and the answer, the tap would have been
  // given up.
  vi.advanceTimersByTime(2900);
  vi.useRealTimers();
  await demo.release(actions);
  await expect.poll(() => TapStore.getTap(gate)).toBeUndefined();
  expect(getMessage()).toBeUndefined();
});

test('what is tapped in a dead spot is sent once there is a network again', async () => {
  const { demo } = await startSecurityDevices();
  ApplicationActions.setOfflineState(true);
  performSensorAction({ sensor: getSensor('mainGateLock'), action: unlock });
  await nextTurn();
  await nextTurn();
  // Being offline counts as waiting, not as a failure, so there is neither a request nor a message
  // yet.
  expect([await demo.sensorActions(), getMessage()]).toEqual([[], undefined]);
  ApplicationActions.setOfflineState(false);
  await expect.poll(() => demo.sensorActions()).toHaveLength(1);
});

test.each([
  { title: 'after ten seconds of silence', end: () => vi.advanceTimersByTime(10_000) },
  { title: 'on another page', end: () => ApplicationActions.changePage(PageTypes.partitions) },
  {
    title: 'by a laptop that was closed, though the recorder is back at once',
    end(depot: KZWEB2.Server) {
      sleepThrough(10_000);
      ServerActions.performLoginSuccess(depot, 0);
    },
  },
])('nothing is sent $title, nor later', async ({ end }) => {
  const { demo, depot } = await startSecurityDevices();
  // Clears the list, because the last check of this test wants no request at all on this path, not
  // even one that reads.
  await demo.forgetRequests();
  loseRecorder(depot).stop();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  performSensorAction({ sensor: getSensor('mainGateLock'), action: unlock });
  performSensorAction({ sensor: getSensor('frontDoorLock'), action: unlock });
  await nextTurn();
  end(depot);
  vi.useRealTimers();
  const refused = [];
  // Each of the two taps gets a message of its own, and the second shows up after the first has
  // been answered.
  for (const _each of [1, 2]) {
    await expect.poll(getMessage).toBeDefined();
    refused.push(getMessage());
    answerMessage();
  }
  // Sorted, as the order in which the two are refused doesn't matter.
  expect(refused.sort()).toEqual([
    'Unable to perform action on Front Door Lock.',
    'Unable to perform action on Main Gate Lock.',
  ]);
  // The recorder's return must neither send the gate's action nor ask for the log-in that the
  // front door would need.
  ServerActions.performLoginSuccess(depot, 0);
  await nextTurn();
  expect(SecurityIntegrationsStore.getCurrentLoginRequest()).toBeUndefined();
  expect(await demo.requests(path)).toEqual([]);
});

test('what waits for a log-in is sent once after it, and the newest wins', async () => {
  const { demo } = await startSecurityDevices();
  performSensorAction({ sensor: getSensor('serverRoomLock'), action: unlock });
  performSensorAction({ sensor: getSensor('frontDoorLock'), action: unlock, duration: 30 });
  // Both locks belong to the same device, and the later tap takes the place of the earlier one,
  // which is refused at once instead of being dropped silently.
  await expect.poll(getMessage).toBe('Unable to perform action on Server Room Lock.');
  expect(SecurityIntegrationsStore.getCurrentLoginRequest()).toBe(getDevice('doors'));

  logInToDevice('doors', 'guard', 'gate');
  await expect.poll(() => demo.sensorActions()).toHaveLength(1);
  const [{ sensor, timeout } = {}] = await demo.sensorActions();
  expect({ sensor, timeout }).toEqual({ sensor: getSensor('frontDoorLock').id, timeout: 30 });

  // The message about the server room is still open and has to go before the next one can be read.
  answerMessage();
  await expect.poll(() => isSensorBusy(getSensor('frontDoorLock'))).toBe(false);
  await demo.endDeviceLogin(2, getDevice('doors').id);
  performSensorAction({ sensor: getSensor('frontDoorLock'), action: lock });
  // The device no longer knows the log-in, so the action fails and the device counts as logged out
  // from then on.
  await expect.poll(getMessage).toBe('Unable to perform action on Front Door Lock. Invalid credentials.');
  await expect.poll(() => getDevice('doors').isLoggedIn()).toBe(false);
});

test('a door opens after the first log-in although its panel was away, and has told nothing of its sensors since', async () => {
  const { demo, depot } = await startSecurityDevices();
  const before = getDevice('doors');
  await demo.answer({ path, method: 'GET' }, { body: { success: true, sensors: [] } });
  // An empty list removes the device, and the fetch after it brings it back while its panel
  // reports no sensors.
  SecurityIntegrationsActions.fetchDevicesSuccess(depot, []);
  SecurityIntegrationsActions.fetchDevices(depot);
  await expect
    .poll(SecurityIntegrationsStore.getAllSensors)
    .toContainEqual(expect.objectContaining({ name: 'Front Door Lock' }));
  // Makes sure that the device really is a new object, so that whatever was tied to the old one
  // can't be what opens the door.
  expect(getDevice('doors')).not.toBe(before);

  performSensorAction({ sensor: getSensor('frontDoorLock'), action: unlock });
  await expect.poll(SecurityIntegrationsStore.getCurrentLoginRequest).toBeDefined();
  logInToDevice('doors', 'admin', 'harbour');
  await expect.poll(() => demo.sensorActions()).toHaveLength(1);
});

test('a log-in that does not cover a door refuses its action once, and makes way for that of somebody else', async () => {
  const { demo } = await startSecurityDevices();
  performSensorAction({ sensor: getSensor('serverRoomLock'), action: unlock });
  logInToDevice('doors', 'guard', 'gate');
  await expect.poll(getMessage).toBe('Unable to perform action on Server Room Lock.');
  answerMessage();
  await nextTurn();
  // One refusal is all: the same tap must not be tried and refused again after the message has
  // been answered.
  expect(getMessage()).toBeUndefined();
  expect(await demo.sensorActions()).toEqual([]);
  // The log-in that wasn't enough is closed at the device as well, which makes room for the next
  // user.
  await expect.poll(async () => (await demo.openLogins()).device).toBe(0);

  performSensorAction({ sensor: getSensor('serverRoomLock'), action: unlock });
  logInToDevice('doors', 'admin', 'harbour');
  await expect.poll(() => demo.sensorActions()).toHaveLength(1);
});

test.each([
  { title: 'cancelled', end: () => SecurityIntegrationsActions.acknowledgeLoginRequest(getDevice('doors')) },
  { title: 'another page', end: () => ApplicationActions.changePage(PageTypes.doors), isTold: true },
  {
    title: 'the end of its device',
    end: () => SecurityIntegrationsActions.fetchDevicesSuccess(getDevice('doors').server, []),
    isTold: true,
  },
  {
    title: 'the end of its recorder',
    end: () => ServerActions.disableServer(getDevice('doors').server),
    isTold: true,
  },
])('after $title, no later log-in sends what has waited', async ({ end, isTold }) => {
  const { demo, depot } = await startSecurityDevices();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const device = getDevice('doors');
  performSensorAction({ sensor: getSensor('frontDoorLock'), action: unlock });
  await nextTurn();
  await nextTurn();
  // Five minutes are far beyond the ten seconds that limit the wait for an answer. Waiting for
  // somebody to type has no such limit.
  vi.advanceTimersByTime(300_000); // whoever types takes their time
  expect(SecurityIntegrationsStore.getCurrentLoginRequest()).toBe(device);
  end();
  vi.useRealTimers();
  await nextTurn();
  await nextTurn();
  // Whoever cancels knows it already, so that case expects no message: its isTold is undefined,
  // and so is the whole expression. In the other cases the expression yields the text.
  expect(getMessage()).toBe(isTold && 'Unable to perform action on Front Door Lock.');
  expect(TapStore.getWaiting()).toEqual([]);

  ApplicationActions.setRunState(false);
  // Undoes what the cases have ended: the recorder is enabled and logged in again, and its devices
  // are fetched anew, so that a log-in at the door is possible.
  ServerActions.enableServer(depot);
  ServerActions.performLoginSuccess(depot, 0);
  SecurityIntegrationsActions.fetchDevices(depot);
  await expect.poll(() => SecurityIntegrationsStore.getAllDevices()).toHaveLength(4);
  logInToDevice('doors', 'admin', 'harbour');
  await expect.poll(() => getDevice('doors').isLoggedIn()).toBe(true);
  // This user may open the front door, as other tests show, so an empty list means that the tap is
  // really gone and not just refused.
  expect(await listToldSensors(demo)).toEqual([]);
});

const login = KZWEB2.urls.securityIntegrationsDeviceLogin;

/** Taps a door, and types the log-in for which that asks. */
async function tapAndLogIn(saveCredentials = false) {
  performSensorAction({ sensor: getSensor('frontDoorLock'), action: unlock });
  await expect.poll(SecurityIntegrationsStore.getCurrentLoginRequest).toBeDefined();
  // Stays in force when this function returns, so the caller has to go back to the real timers.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  logInToDevice('doors', 'admin', 'harbour', saveCredentials);
  // Has to follow the log-in. Without one, the same call counts as cancelling and ends the tap.
  SecurityIntegrationsActions.acknowledgeLoginRequest(getDevice('doors')); // as the dialog does
  await nextTurn();
}

test.each([
  { what: 'a log-in', method: 'POST' },
  { what: 'the end of the log-in before', method: 'DELETE' },
])(
  'a door that is silent about $what has ten seconds, and the tap ends with the log-in',
  async ({ method }) => {
    const { demo } = await startSecurityDevices();
    const device = getDevice('doors');
    // Gives the device a log-in that expired long ago, which has to be ended before a new one is
    // opened. Holding the DELETE therefore stalls the log-in just as holding the POST does.
    Object.assign(device, { token: 'T-1', tokenExpiration: new Date(0) });
    await demo.hold({ path: login, method });
    await tapAndLogIn();
    vi.advanceTimersByTime(9_900);
    await nextTurn();
    // At 9,900 ms there is still exactly one waiting tap and a log-in under way. The 100 ms that
    // follow complete the ten seconds and end both.
    expect([TapStore.getWaiting(), SecurityIntegrationsStore.isLoggingIn(device)]).toMatchObject([
      [{}],
      true,
    ]);
    vi.advanceTimersByTime(100);
    vi.useRealTimers();
    await expect.poll(() => SecurityIntegrationsStore.isLoggingIn(device)).toBe(false);
    await expect.poll(() => TapStore.getWaiting()).toEqual([]);

    await demo.release({ path: login, method });
    // The answer comes after the log-in was given up. What it may have opened at the device must
    // be closed again instead of being left behind.
    await expect.poll(async () => (await demo.openLogins()).device).toBe(0);
    expect([device.isLoggedIn(), await demo.sensorActions(), getMessage()]).toEqual([false, [], undefined]);
  },
);

test.each([
  { what: 'a sleep of the device', pass: () => sleepThrough(10_000) },
  {
    what: 'a short pause',
    async pass() {
      ApplicationActions.setRunState(true);
      await nextTurn();
      ApplicationActions.setRunState(false);
    },
  },
])('a door stays shut whose log-in is answered after $what', async ({ pass }) => {
  const { demo } = await startSecurityDevices();
  await demo.hold(login);
  await tapAndLogIn(true);
  await pass();
  vi.useRealTimers();
  await demo.release(login);
  await expect.poll(() => getDevice('doors').isLoggedIn()).toBe(true);
  // The late log-in itself is good and is kept, but the tap dates from before the break. A door
  // that opens long after the tap could surprise whoever stands there, so it is refused.
  await expect.poll(getMessage).toBe('Unable to perform action on Front Door Lock.');
  expect(await listToldSensors(demo)).toEqual([]);
});

test('whoever clears all credentials gets no log-in that still waits for its recorder', async () => {
  const { demo, depot } = await startSecurityDevices();
  loseRecorder(depot).stop();
  logInToDevice('doors', 'admin', 'harbour');
  await nextTurn();
  SecurityIntegrationsActions.clearAllCredentials();
  await nextTurn();
  ServerActions.performLoginSuccess(depot, 0);
  logInToDevice('burglarAlarm', '', ''); // whatever had waited would be sent before it
  await expect.poll(() => demo.requests(login)).not.toEqual([]);
  // The form is a list of pairs, and its values are text, hence the id as a string below. Just the
  // alarm may appear: an entry for the doors would mean that cleared credentials were sent after
  // all.
  const asked = (await demo.requests(login)).map(({ form }) => new Map(form).get('device'));
  expect(asked).toEqual([`${getDevice('burglarAlarm').id}`]);
});

test('a reset of all data ends what has waited, without a word', async () => {
  await startSecurityDevices();
  performSensorAction({ sensor: getSensor('frontDoorLock'), action: unlock });
  await expect.poll(SecurityIntegrationsStore.getCurrentLoginRequest).toBeDefined();
  ApplicationActions.resetAllData();
  await nextTurn();
  await nextTurn();
  // Changing the page or losing the device tells the user about the waiting tap, but a reset
  // leaves no message and no question for a log-in.
  expect([SecurityIntegrationsStore.getCurrentLoginRequest(), getMessage()]).toEqual([undefined, undefined]);
  expect(TapStore.getWaiting()).toEqual([]);
});

test('a pause gives up what is on its way', async () => {
  const { demo } = await startSecurityDevices();
  await demo.hold(actions);
  performSensorAction({ sensor: getSensor('mainGateLock'), action: unlock });
  await expect.poll(() => demo.requests(path)).not.toHaveLength(0);
  // The action has already left, so the pause can't tell whether it was carried out. That is why
  // the message about the missing answer is due, not the refusal.
  ApplicationActions.setRunState(true);
  await expect.poll(getMessage).toBe(silence);
});
