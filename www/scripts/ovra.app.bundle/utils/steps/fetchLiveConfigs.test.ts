/*
 * Runs the start-up queue against a demo web service and checks which calls the restored live page
 * causes, recorder by recorder. The recorders are fetched first, because the stored view names
 * them by their keys; the live step then queues its own steps inside. What was called is read from
 * `APIFetchStore`, and what the user was told from `StartupStore`. The last test gives the queue
 * up in the middle of a log-in.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { addService } from '../../../../../test/browser/addService';
import { startDemo } from '../../../../../test/browser/demo';
import APIFetchStore from '../../stores/APIFetchStore';
import ServerStore from '../../stores/ServerStore';
import StartupStore from '../../stores/StartupStore';
import SystemAlertsStore from '../../stores/SystemAlertsStore';
import { getServerKey } from '../../types/StoreUtils';
import { SequenceProcessingQueue } from '../queue/SequenceProcessingQueue';
import type { QueuedItem } from '../queue/SequenceQueueItem';
import { LOGIN_TIMEOUT } from './ServerInitItems';
import { fetchLiveConfigs, getServers } from './ServiceInitItems';

const login = 'ServerActions.performLogin';
const forTours = [
  'ServerActions.fetchCameras',
  'ServerActions.fetchAudioDevices',
  'ViewActions.fetchViews',
  'TourActions.fetchTours',
];

/** Runs steps, as the start of the application does. */
function start(...items: readonly QueuedItem[]): SequenceProcessingQueue {
  const queue = new SequenceProcessingQueue();
  onTestFinished(() => queue.cleanup());
  queue.enqueue(items);
  queue.init(5);
  return queue;
}

// `first` and `second` are the calls expected for the two recorders, in order. A camera or a
// microphone concerns only the recorder that owns it, while a tour or a profile is asked of both.
// `said` is the last text shown, so it comes from the second recorder: with a camera on the first
// one, it is the log-in again.
test.each([
  { wanted: 'nothing', first: [login], second: [login], said: 'Establishing session' },
  {
    wanted: 'a camera',
    view: true,
    first: [login, 'ServerActions.fetchCameras'],
    second: [login],
    said: 'Establishing session',
  },
  {
    wanted: 'a microphone',
    sound: true,
    first: [login],
    second: [login, 'ServerActions.fetchAudioDevices'],
    said: 'Retrieving Audio Devices',
  },
  {
    wanted: 'a tour',
    tour: 'Night round',
    first: [login, ...forTours],
    second: [login, ...forTours],
    said: 'Retrieving Tours',
  },
  {
    wanted: 'a profile',
    profile: 'Night',
    first: [login, 'EventMonitoringActions.fetchProfiles'],
    second: [login, 'EventMonitoringActions.fetchProfiles'],
    said: 'Retrieving Event Monitor Profiles',
  },
])('a live page that shows $wanted again has it fetched, and no more, and the user told', async (given) => {
  const demo = await startDemo({ recorders: ['warehouse', 'warehouse'] });
  const service = addService(demo.url, {
    serverDefaults: { useCredentials: false, username: '', password: '', enableAllServers: true },
  });
  const queue = start(getServers(service));
  await expect.poll(() => ServerStore.getServers()).toHaveLength(2);

  const [first = '', second = ''] = ServerStore.getServers().map((server) => getServerKey(server));
  // The camera lies on the first recorder and the microphone on the second, so that a fetch from
  // the wrong one shows.
  const view = {
    name: '1x1',
    size: 1,
    items: given.view ? [{ index: 0, serverKey: first, item: 1, type: 1 }] : [],
    audio: given.sound ? { input: { serverKey: second, item: 1 } } : {},
  };
  queue.enqueue([fetchLiveConfigs(service, view, given.profile, given.tour)]);
  await expect.poll(() => queue.empty()).toBe(true);

  // The keys come in the order in which the calls were first noted, so the comparison also checks
  // the order of the steps.
  const calls = ServerStore.getServers().map((server) =>
    Object.keys(APIFetchStore.getAPIFetchStates(server) ?? {}).filter((name) => name.includes('.')),
  );
  expect(calls).toEqual([given.first, given.second]);
  expect(StartupStore.getCurrentDescription()).toBe(`Warehouse 2 - ${given.said}`);
});

test('a start that was given up complains of nothing later', async () => {
  // The faked clock still moves along with the real one, so that what waits for a timer goes on.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  const demo = await startDemo({ recorders: ['oldMill'] });
  await demo.hold('login.web');
  const service = addService(demo.url);
  const queue = start(getServers(service), fetchLiveConfigs(service, undefined));
  await expect.poll(() => demo.requests('login.web')).toHaveLength(1);
  // This has to reach the inner queue as well, by way of the step's own `clearTimeout`. Otherwise
  // the time-out of the log-in would go off below and leave an alert.
  queue.cleanup();
  vi.advanceTimersByTime(LOGIN_TIMEOUT);
  expect(SystemAlertsStore.getConfigAlerts()).toEqual([]);
});
