/*
 * Drives `APIFetchStore` through real actions and reads back what it has filed under the key of a
 * service, recorder, device or sensor. A small action set made here stands beside the real server
 * and service actions, so that the naming of calls is tested apart from the special rules for
 * log-ins, enabling and disabling. The sources are shared by all tests, while the store's record
 * of them is emptied before each. The last tests follow the store as a page would, and let one
 * microtask pass before they look at what was seen.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import * as KZWEB2 from '../../api-v2';
import { noteRefusal } from '../../api-v2/request/answers';
import ApplicationActions from '../actions/ApplicationActions';
import ServerActions from '../actions/ServerActions';
import ServiceActions from '../actions/ServiceActions';
import { appFlux } from '../libs/appFlux';
import { followStores } from '../libs/followStores';
import { ServerLoginTypes } from '../types/ServerLoginTypes';
import APIFetchStore from './APIFetchStore';
import { followAnswers } from './aggregators/follow';

/**
 * The slug is set by hand because every key begins with it: the expected keys below, such as
 * `aaaaaa/1/`, are written out with it.
 */
function createService(slug: string) {
  const service = new KZWEB2.Service(`http://${slug}.test/`);
  service.slug = slug;
  return service;
}

const [service, otherService] = [createService('aaaaaa'), createService('bbbbbb')];
/**
 * The id 12 begins with the id 1 on purpose. Only the slash at the end of `aaaaaa/1/` keeps
 * `aaaaaa/12/` from counting as something that belongs to the first recorder.
 */
const [gate, warehouse] = [
  new KZWEB2.Server(service, 'Gate', '1'),
  new KZWEB2.Server(service, 'Warehouse', '12'),
];
const panel = new KZWEB2.SecurityIntegrationsDevice(gate, 5);
const door = new KZWEB2.SecurityIntegrationsDeviceSensor(panel, 6);

/**
 * The method names matter here: the store takes the call and its state from the prefix and the
 * ending, so `performOpenError` is filed as `performOpen` with the state `error`. What a method
 * returns is the payload in which the store looks for the source.
 */
class CallActionSet {
  fetchStatus(source: object) {
    return source;
  }

  fetchStatusSuccess(source: object) {
    return source;
  }

  performOpen(source: object) {
    return source;
  }

  performOpenError(source: object) {
    return source;
  }

  /**
   * The name would make this a call, but a payload that is no object has no source, so the store
   * leaves its state as it is.
   */
  fetchNothing() {
    return 0;
  }
}
const CallActions = appFlux.createActions(CallActionSet, 'CallActions');

beforeEach(() => ApplicationActions.resetAllData());

/** How many changes the store announces meanwhile. */
function countChanges(act: () => void): number {
  const onChange = vi.fn();
  const unsubscribe = APIFetchStore.listen(onChange);
  act();
  unsubscribe();
  return onChange.mock.calls.length;
}

test('every call of a source has the state that its latest action tells', () => {
  const { fetchStatus, performOpen } = CallActions;
  // A source that was never asked has no entry at all, which differs from the empty entry that
  // enabling gives it.
  expect(APIFetchStore.getAPIFetchStates(gate)).toBeUndefined();

  fetchStatus({ server: gate });
  CallActions.performOpenError(gate);
  expect(APIFetchStore.getAPIFetchState(gate, fetchStatus)).toBe('started');
  expect(APIFetchStore.getAPIFetchState({ server: gate }, performOpen)).toBe('error');

  // There is no earlier outcome yet to fall back on, so the running call itself is the answer.
  expect(APIFetchStore.getLastOutcome(gate, fetchStatus)).toBe('started');

  // The first repeat moves `success` to `earlier`. The second finds the call already `started` and
  // must leave `earlier` alone, or the last real outcome would be lost.
  CallActions.fetchStatusSuccess({ server: gate, status: 1 });
  fetchStatus(gate);
  fetchStatus(gate);
  expect(APIFetchStore.getAPIFetchState(gate, fetchStatus)).toBe('started');
  expect(APIFetchStore.getLastOutcome(gate, fetchStatus)).toBe('success');
});

test('what has failed before a new log-in is forgotten, also while it was made again', () => {
  const { performKeepAlive, performKeepAliveError, performLoginSuccess } = ServerActions;
  CallActions.performOpenError(gate);
  performKeepAliveError(gate);
  // Both calls are now `started` with an earlier `error`. The log-in must clear that error too, or
  // `getLastOutcome` would still return it.
  for (const call of [CallActions.performOpen, performKeepAlive]) call(gate);
  performLoginSuccess(gate, ServerLoginTypes.none);
  // The log-in dropped the keep-alive entirely, even though it was under way, so this one starts
  // without a past.
  performKeepAlive(gate);
  expect(APIFetchStore.getLastOutcome(gate, performKeepAlive)).toBe('started');
  expect(APIFetchStore.getLastOutcome(gate, CallActions.performOpen)).toBe('started');
});

test('what is under way to a recorder counts as failed once its web service is begun anew', () => {
  // A call that has ended is put beside the pending one, to show that only `started` turns into
  // `error`.
  ServerActions.performLoginSuccess(gate, ServerLoginTypes.none);
  CallActions.performOpen(gate);
  ServiceActions.forgetCalls(service);
  expect(APIFetchStore.getAPIFetchStates(gate)).toMatchObject({
    [ServerActions.PERFORM_LOGIN]: 'success',
    [CallActions.performOpen.id]: 'error',
  });
});

// The payloads name several sources at once to pin down the order in which they are tried. A key
// is the slug, the recorder's id between slashes, then a bar and the id of the device or sensor.
// In the last row the recorder is a mere string and no instance of a known class, so there is no
// key.
test.each([
  {
    title: 'a sensor before all others',
    payload: { sensor: door, device: panel, server: gate },
    key: 'aaaaaa/1/|6',
  },
  { title: 'a device before its recorder', payload: { server: gate, device: panel }, key: 'aaaaaa/1/|5' },
  { title: 'a recorder before its web service', payload: { service, server: gate }, key: 'aaaaaa/1/' },
  { title: 'a web service', payload: { service }, key: 'aaaaaa' },
  { title: 'a sensor itself', payload: door, key: 'aaaaaa/1/|6' },
  { title: 'a device itself', payload: panel, key: 'aaaaaa/1/|5' },
  { title: 'nothing that is called', payload: { server: '1' }, key: null },
])('a payload is filed under $title', ({ payload, key }) => {
  expect(APIFetchStore.getSourceKey(payload)).toBe(key);
});

test('a failed log-in leaves its error code until the next failure', () => {
  const { performLogin, performLoginError, performLoginSuccess } = ServerActions;
  const { explicit, notSet } = ServerLoginTypes;

  performLoginError(gate, explicit, noteRefusal(new KZWEB2.ResponseStatus(false, 'Incorrect', 1)));
  // The success removes failed calls but carries `loginError` along, which counts only while
  // `performLogin` stands at `error`.
  performLoginSuccess(gate, explicit);
  expect(APIFetchStore.getAPIFetchStates(gate)).toEqual({ [performLogin.id]: 'success', loginError: 1 });

  // Without a status there is no certain code, so the old 1 must not survive. The store sets the
  // field to undefined, which `toEqual` treats like a missing one.
  performLoginError(gate, notSet);
  expect(APIFetchStore.getAPIFetchStates(gate)).toEqual({ [performLogin.id]: 'error' });
});

test('enabling begins a clean record, disabling ends it with everything behind the source', () => {
  const sources = [service, gate, warehouse, panel, otherService];
  const known = () => sources.map((source) => APIFetchStore.getAPIFetchStates(source) !== undefined);
  for (const source of sources) CallActions.performOpenError(source);

  // Enabling the service empties its own entry only. The recorders keep theirs, as the first list
  // of known sources below shows.
  ServiceActions.enableService(service);
  ServerActions.enableServer(warehouse);
  expect(APIFetchStore.getAPIFetchStates(service)).toEqual({});
  expect(APIFetchStore.getAPIFetchStates(warehouse)).toEqual({});

  ServerActions.disableServer(gate);
  // In the order of `sources`: the recorder takes its device along, while the warehouse stays
  // although its id also begins with 1. Deleting the service then takes the warehouse too, and the
  // other service remains.
  expect(known()).toEqual([true, false, true, false, true]);
  ServiceActions.deleteService(service);
  expect(known()).toEqual([false, false, false, false, true]);
});

// A change is announced only when the reducer returns another state object. A reset always returns
// a new one, so it counts even though the store is already empty here.
test.each([
  { title: 'a call', act: () => CallActions.fetchStatus(gate), changes: 1 },
  { title: 'a reset', act: () => ApplicationActions.resetAllData(), changes: 1 },
  { title: 'an empty payload', act: () => CallActions.fetchNothing(), changes: 0 },
  { title: 'a log-out', act: () => ServerActions.performLogoutError(gate), changes: 0 },
  {
    title: 'an action that is no call',
    act: () => ServiceActions.setUserData({ service, userData: {} }),
    changes: 0,
  },
  { title: 'disabling an unknown recorder', act: () => ServerActions.disableServer(gate), changes: 0 },
])('$title announces $changes changes', ({ act, changes }) => {
  expect(countChanges(act)).toBe(changes);
});

test('whoever follows what a recorder tells hears of its time zone, which comes with its cameras', async () => {
  ServerActions.enableServer(gate);
  const seen: number[] = [];
  onTestFinished(followStores(() => void seen.push(followAnswers(gate).gmtOffset)));
  // Setting the field tells nobody, since the recorder is a plain object outside the stores. The
  // follower reads it again only because the action for the cameras comes after it.
  gate.gmtOffset = 5;
  ServerActions.fetchCamerasSuccess(gate, []);
  await Promise.resolve();
  expect(seen).toEqual([0, 5]);
});

test('whoever asks about one recorder hears of no call to another', async () => {
  for (const server of [gate, warehouse]) ServerActions.enableServer(server);
  const seen: unknown[] = [];
  onTestFinished(
    followStores(() => void seen.push(APIFetchStore.getAPIFetchState(gate, ServerActions.performLogin))),
  );
  ServerActions.performLoginSuccess(warehouse, ServerLoginTypes.none);
  await Promise.resolve();
  ServerActions.performLoginSuccess(gate, ServerLoginTypes.none);
  await Promise.resolve();
  // A second `undefined` between the two would mean that the warehouse's log-in had run the
  // follower again.
  expect(seen).toEqual([undefined, 'success']);
});
