/*
 * Checks when a refused log-in to a web service is made again, and when that ends. stopLongTimers
 * takes over the window's timers, so that a wait of a minute or more ends when the test calls
 * passTime, while shorter ones run in real time. Each call also tells how long the wait would have
 * been, which is compared with the pauses in repeatRefusedLogin. The log-ins themselves are
 * counted at the demo.
 */
import { expect, onTestFinished, test } from 'vitest';
import { calmDown, nextTurn } from '../../../../../test/browser/connectedSite';
import { startDemo } from '../../../../../test/browser/demo';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { auth, serverDefaults } from '../../../../../test/browser/operator';
import { startApplication, withServices } from '../../../../../test/browser/startApplication';
import { stopPolls } from '../../../../../test/browser/stopPolls';
import { urls } from '../../../api-v2/head/urls';
import { getServerStatus } from '../../stores/aggregators/Server';
import { getServiceStatus } from '../../stores/aggregators/Service';
import ServerStore from '../../stores/ServerStore';
import ServiceStore from '../../stores/ServiceStore';
import StartupStore from '../../stores/StartupStore';
import SystemAlertsStore from '../../stores/SystemAlertsStore';
import { ConnectionText } from '../../types/ConnectionTypes';

const LOGIN = { path: urls.auth, method: 'POST' };
/**
 * One answer serves for a refusal that passes and for a wrong password, since the application
 * can't tell them apart either.
 */
const REFUSAL = { body: { success: false, errorText: 'Invalid user name or password' } };
const MINUTE = 60_000;

const getStates = () => [
  ...ServiceStore.getServices().map(getServiceStatus),
  ...ServerStore.getServers().map((server) => ConnectionText[getServerStatus(server)]),
];

/** Lets what is to happen in a minute or later wait until the returned function is called, which says in how many minutes it was due. */
function stopLongTimers(): () => number | undefined {
  const { setTimeout, clearTimeout } = window;
  const waiting = new Map<number, { run: () => void; delay: number }>();
  const set = (run: () => void, delay = 0) => {
    // A long timer still gets a real one that does nothing, so that its number is unique and
    // clearTimeout accepts it.
    const timer = setTimeout(delay < MINUTE ? run : () => undefined, delay);
    if (delay >= MINUTE) waiting.set(timer, { run, delay });
    return timer;
  };
  const clear = (timer?: number) => {
    if (timer !== undefined) waiting.delete(timer);
    clearTimeout(timer);
  };
  Object.assign(window, { setTimeout: set, clearTimeout: clear });
  onTestFinished(() => void Object.assign(window, { setTimeout, clearTimeout }));
  return () => {
    // A Map keeps the order of insertion, so this is the timer that was set first, not the one
    // that is due first.
    const [next] = waiting;
    if (!next) return undefined;
    const [timer, { run, delay }] = next;
    // Removed before it runs, since run may set the next timer, which has to stay.
    clear(timer);
    run();
    return delay / MINUTE;
  };
}

async function startSite({ isKnown = true } = {}) {
  stopPolls();
  startFakePhone();
  const demo = await startDemo({ recorders: ['northGate'], serviceLogin: 'qdm' });
  // Refused from the very start, so no recorder is ever known and hasEnabledServer finds none.
  if (!isKnown) await demo.answer(LOGIN, REFUSAL);
  const application = await startApplication(withServices({ url: demo.url, auth, serverDefaults }));
  if (isKnown) await expect.poll(StartupStore.getCompletedServers).toHaveLength(1);
  const countTries = async () =>
    (await demo.requests(urls.auth)).filter(({ method }) => method === LOGIN.method).length;
  return { demo, application, countTries };
}

const resume = async () => {
  document.dispatchEvent(new Event('pause'));
  // Gives the application a turn to take in the pause before it ends.
  await nextTurn();
  document.dispatchEvent(new Event('resume'));
};

test.each([
  { when: 'after a pause', begin: resume },
  {
    when: 'at the start',
    begin: ({ application }: Awaited<ReturnType<typeof startSite>>) => application.restart(),
  },
])(
  'a web service that refuses the right log-in for a while $when comes back by itself',
  async ({ begin }) => {
    const site = await startSite();
    // Called after start-up, so that it holds no timer that start-up has set.
    const passTime = stopLongTimers();
    await site.demo.answer(LOGIN, REFUSAL);
    await begin(site);
    await expect.poll(() => getStates()[0]).toBe('error');
    await calmDown();
    await site.demo.forgetRequests();
    // The first of PAUSES. Running the timer raises repeats to 1, so the next refusal waits for
    // the second, 5 minutes.
    expect(passTime()).toBe(1);
    await expect.poll(site.countTries).toBe(1);
    await calmDown();
    // The second refusal must not add a second alert.
    expect([getStates()[0], SystemAlertsStore.getConfigAlerts().length]).toEqual(['error', 1]);

    await site.demo.release(LOGIN);
    expect(passTime()).toBe(5);
    await expect.poll(getStates).toEqual(['connected', 'Connected']);
    await calmDown();
    expect([await site.countTries(), SystemAlertsStore.getConfigAlerts()]).toEqual([2, []]);
  },
);

test.each([
  {
    site: 'that has let the user in before',
    isKnown: true,
    pauses: [1, 5, 15, 120, 480, 1440, undefined],
    tries: 7,
  },
  { site: 'that has never let anybody in', isKnown: false, pauses: [undefined], tries: 1 },
])('a web service $site gets a wrong password $tries times', async ({ isKnown, pauses, tries }) => {
  // Here the timers are taken over before start-up, since the refusal may come during it.
  const passTime = stopLongTimers();
  const { demo, countTries } = await startSite({ isKnown });
  if (isKnown) {
    // Leaves out the log-in that succeeded at the start, so that the count begins with the one
    // after the pause.
    await demo.forgetRequests();
    await demo.answer(LOGIN, REFUSAL);
    await resume();
  }
  // For a known site, the resume makes the first try and six pauses bring six more, which gives 7.
  // The last passTime finds nothing waiting and returns undefined.
  for (const [index, pause] of pauses.entries()) {
    await expect.poll(countTries).toBe(index + 1);
    await expect.poll(() => getStates()[0]).toBe('error');
    await calmDown();
    expect(passTime()).toBe(pause);
  }
  // Another pause and resume must not add a try once the repeats are used up.
  await resume();
  await calmDown();
  expect(await countTries()).toBe(tries);
});
