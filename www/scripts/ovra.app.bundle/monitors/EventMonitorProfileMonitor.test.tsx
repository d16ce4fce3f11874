/*
 * Runs the monitor against demo recorders and counts the requests for event monitoring lists that
 * reach them. A test makes a profile active through the actions, waits with `calmDown` until
 * running calls have settled, and moves the clock on by the slow interval that the monitor calls
 * at. Where earlier requests would spoil a count, `forgetRequests` has to come after that wait.
 */
import { expect, test, vi } from 'vitest';
import { resultsOf } from '../../../../test/browser/answerOf';
import { calmDown, connectSite } from '../../../../test/browser/connectedSite';
import { serverNamed } from '../../../../test/browser/knownRecorders';
import { render } from '../../../../test/browser/render';
import * as KZWEB2 from '../../api-v2';
import { urls } from '../../api-v2/head/urls';
import EventMonitoringActions from '../actions/EventMonitoringActions';
import ServerActions from '../actions/ServerActions';
import { UxConstants } from '../libs/UxConstants';
import EventMonitoringStore from '../stores/EventMonitoringStore';
import ServerStore from '../stores/ServerStore';
import { ServerLoginTypes } from '../types/ServerLoginTypes';
import { EventMonitorProfileMonitor } from './EventMonitorProfileMonitor';

test('once a recorder has another name for the active profile, the others are asked at once for theirs', async () => {
  const { demo } = await connectSite({ recorders: ['depot', 'warehouse'] }, { useCredentials: false });
  render(<EventMonitorProfileMonitor />);
  const depot = serverNamed('Harbour Depot');
  const [profile] = EventMonitoringStore.getProfiles();
  if (!profile) throw new Error('The depot has profiles.');
  EventMonitoringActions.setActiveProfile(profile);
  await calmDown();
  await demo.forgetRequests();
  // The same events under another name, reported by the depot alone, are enough for the store to
  // take 'Night' as the active name.
  const renamed = Object.assign(new KZWEB2.EventMonitorProfile(depot.service, 'Night'), {
    events: profile.events,
  });
  EventMonitoringActions.fetchProfilesSuccess(depot, [renamed]);
  expect(EventMonitoringStore.getActiveProfileName()).toBe('Night');
  // The monitor's effect on the name goes through all polled recorders and lifts their rest, so
  // two recorders make two requests without the clock being moved.
  await expect.poll(() => demo.requests(urls.eventMonitoring)).toHaveLength(2);
});

test('the profiles are asked for while one is active, but not by a session that has ended', async () => {
  const { demo } = await connectSite({ recorders: ['depot'] }, { useCredentials: false });
  const countLists = async () => (await demo.requests(urls.eventMonitoring)).length;
  render(<EventMonitorProfileMonitor />);
  const [server] = ServerStore.getServers();
  const [profile] = EventMonitoringStore.getProfiles();
  if (!server || !profile) throw new Error('The depot has profiles.');
  // With a login on record, the monitor goes through `server.notifyUse` first and lists profiles
  // only if that succeeds.
  ServerActions.performLoginSuccess(server, ServerLoginTypes.explicit);
  EventMonitoringActions.setActiveProfile(profile);
  await calmDown();
  await vi.advanceTimersByTimeAsync(UxConstants.interval.slow);
  await expect.poll(countLists).toBe(1);

  await calmDown();
  await demo.answer(urls.login, { body: { success: false } }); // as to a session that has ended
  await demo.forgetRequests();
  await vi.advanceTimersByTimeAsync(UxConstants.interval.slow);
  // Seeing the login request proves that the monitor has had its turn. Without this wait, a count
  // of zero could just mean that nothing has happened yet.
  await expect.poll(async () => (await demo.requests(urls.login)).length).toBeGreaterThan(0);
  await new Promise<void>((resolve) => server.notifyUse(() => resolve())); // answered after that of the monitor
  await calmDown();
  expect(await countLists()).toBe(0);
  expect(EventMonitoringStore.getActiveProfile()?.name).toBe(profile.name);
});

test('a recorder that takes long to list its profiles is asked once at a time, and left alone for a while then', async () => {
  const { demo } = await connectSite({ recorders: ['depot'] }, { useCredentials: false });
  render(<EventMonitorProfileMonitor />);
  const [profile] = EventMonitoringStore.getProfiles();
  if (!profile) throw new Error('The depot has profiles.');
  EventMonitoringActions.setActiveProfile(profile);
  await calmDown();
  await demo.forgetRequests();
  await demo.hold(urls.eventMonitoring);
  const pass = async (rounds: number) => {
    await vi.advanceTimersByTimeAsync(rounds * UxConstants.interval.slow);
    await calmDown();
  };
  const countLists = async () => (await demo.requests(urls.eventMonitoring)).length;
  await pass(1);
  await expect.poll(countLists).toBe(1);
  // The first answer is still held, so the recorder's rest lasts for ever and three more rounds
  // add no request.
  await pass(3);
  expect(await countLists()).toBe(1);
  await demo.release(urls.eventMonitoring);
  const depot = serverNamed('Harbour Depot');
  await resultsOf((callback) => depot.service.getEventMonitorProfiles(callback, [depot])); // answered after that of the monitor
  await demo.forgetRequests();
  // The answer took about three slow intervals, and `getRestAfter` makes a rest of that time which
  // outlasts these eight rounds.
  await pass(8);
  expect(await countLists()).toBe(0);
  // Within twelve rounds the rest is over, and the one new request begins the next turn.
  await pass(4);
  await expect.poll(countLists).toBe(1);
});
