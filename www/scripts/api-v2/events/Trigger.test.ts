/*
 * Checks how a soft trigger is switched, held on by repetition and let go, judged by what reaches
 * the demo web service and what the listener hears. Each test takes its own depot, siren and fake
 * clock from `startTrigger`, and then sets up or holds back the answers around its calls of
 * `toggle`. The clock stands still unless a test moves it, so the count of timers tells whether a
 * request or a hold is still going on. Tests wait for that count, or poll what was sent, before
 * they compare results.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { startDepot } from '../../../../test/browser/depot';
import * as KZWEB2 from '..';

const { urls, config } = KZWEB2;
const { on, off, unknown } = KZWEB2.triggerState;

/** Time only passes through `passPeriod`: that between two requests which hold a trigger on. */
async function startTrigger() {
  const { demo, depot, service } = await startDepot({ anyOrigin: true });
  // The clock is faked only once the depot has started, so that nothing in its start can wait for
  // a timer that no test advances.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const siren = new KZWEB2.Trigger(depot, '2', 'Siren', off);
  onTestFinished(() => siren.release());
  const listener = vi.fn<KZWEB2.SwitchListener>();
  const sentStates = async () => {
    const requests = await demo.requests(urls.trigger);
    return requests.flatMap(({ form }) => form.flatMap(([name, value]) => (name === 'state' ? value : [])));
  };
  /** Waits until the last request has ended: each has a timer, and so has the hold. */
  const calmDown = (isHeld: boolean) => expect.poll(() => vi.getTimerCount()).toBe(Number(isHeld));
  const passPeriod = () => vi.advanceTimersByTimeAsync(config.triggerPollingRate);
  // The listener gets one argument per call, so the flattened calls are the outcomes in the order
  // in which they were told.
  const outcomes = () => listener.mock.calls.flat();
  return { demo, depot, service, siren, listener, outcomes, sentStates, calmDown, passPeriod };
}

// A refusal brings back the state from before the switch, here `off`. An answer that settles
// nothing leaves `unknown`, since the trigger may well have gone on.
test.each([
  { answer: { body: '' }, outcome: 'accepted', state: on },
  { answer: { body: 'ok' }, outcome: 'accepted', state: on },
  { answer: { body: { success: false } }, outcome: 'refused', state: off },
  { answer: { body: KZWEB2.errors.triggers }, outcome: 'refused', state: off },
  { answer: { status: 403 }, outcome: 'refused', state: off },
  { answer: { body: '<html>Welcome to our guest network</html>' }, outcome: 'unanswered', state: unknown },
  { answer: { status: 500 }, outcome: 'unanswered', state: unknown },
  { answer: { fault: 'cut' }, outcome: 'unanswered', state: unknown },
] as const)('a switch that is answered $answer is $outcome', async ({ answer, outcome, state }) => {
  const { demo, siren, listener, outcomes, sentStates, calmDown, passPeriod } = await startTrigger();
  await demo.answer(urls.trigger, answer);
  expect(siren.toggle(on, listener)).toBe(on);
  const isHeld = outcome === 'accepted';
  await calmDown(isHeld);
  expect(outcomes()).toEqual([outcome]);
  expect(siren.state).toBe(state);
  // One more period shows whether the repetition still runs: after an accepted "on" a second one
  // is sent, while any other first answer has stopped it, because somebody listens.
  await passPeriod();
  await calmDown(isHeld);
  expect(await sentStates()).toEqual(isHeld ? ['on', 'on'] : ['on']);
});

test('a switch may have been carried out when the web service has run out of time', async () => {
  const { demo, siren, listener, outcomes } = await startTrigger();
  await demo.answer(urls.trigger, { status: 408 });
  siren.toggle(on, listener);
  await expect.poll(outcomes).toEqual(['unanswered']);
  expect(siren.state).toBe(unknown);
});

test('a hold outlives a lost answer, but not the time after which the web service has ended it', async () => {
  const { demo, siren, listener, outcomes, sentStates, calmDown, passPeriod } = await startTrigger();
  siren.toggle(on, listener);
  await calmDown(true);
  await demo.hold(urls.trigger);
  await passPeriod();
  await expect.poll(sentStates).toEqual(['on', 'on']);
  // The second "on" has no answer yet, and the third must go out beside it all the same.
  await passPeriod();
  await expect.poll(sentStates).toEqual(['on', 'on', 'on']);
  await demo.release(urls.trigger);
  await calmDown(true);
  // The listener hears the first answer to its command only, so the two later ones add nothing.
  expect(outcomes()).toEqual(['accepted']);

  // The device sleeps: no timer runs, but the time passes.
  vi.setSystemTime(Date.now() + 6000);
  // By now more than the 5000 ms of `HOLD_TIME` have passed since the last accepted "on" was sent.
  // The repetition finds no request under way that could prolong the hold, and so it ends the hold
  // instead of sending a fourth "on".
  await passPeriod();
  expect(outcomes()).toEqual(['accepted', 'released']);
  await calmDown(false);
  expect(await sentStates()).toEqual(['on', 'on', 'on']);
});

test('a hold goes on while an answer is awaited that may have prolonged it', async () => {
  const { demo, siren, listener, outcomes, sentStates, calmDown, passPeriod } = await startTrigger();
  siren.toggle(on, listener);
  await calmDown(true);
  await demo.hold(urls.trigger);
  // Two of the three periods send an "on". In the third the hold has lapsed, so nothing is sent,
  // but the two requests under way keep it from being released.
  for (let count = 0; count < 3; count += 1) await passPeriod();
  await expect.poll(sentStates).toEqual(['on', 'on', 'on']);
  await demo.release(urls.trigger);
  await calmDown(true);
  expect(outcomes()).toEqual(['accepted']);
});

test('a trigger is held on where each answer comes only after the next request, and then switched off', async () => {
  const { demo, siren, listener, outcomes, sentStates, calmDown, passPeriod } = await startTrigger();
  await demo.hold(urls.trigger);
  siren.toggle(on, listener);
  // Six rounds go well past the hold time. The hold lasts because each accepted repetition moves
  // its start forward to when that "on" was sent, not to when the answer came.
  for (let count = 2; count < 8; count += 1) {
    await passPeriod();
    await expect.poll(sentStates).toHaveLength(count);
    const timers = vi.getTimerCount();
    await demo.releaseOne(urls.trigger);
    // A request takes its timer with it when it ends, so one timer fewer means that the answer has
    // been dealt with before the next period begins.
    await expect.poll(() => vi.getTimerCount()).toBe(timers - 1);
  }
  expect(outcomes()).toEqual(['accepted']);
  // One "on" is still without an answer, so the "off" has to wait and goes out once that request
  // has ended.
  siren.toggle(off);
  await demo.release(urls.trigger);
  await calmDown(false);
  expect((await sentStates()).slice(-2)).toEqual(['on', 'off']);
});

test('no switch overtakes another, and of those that wait only the newest is sent', async () => {
  const { demo, depot, siren, listener, outcomes, sentStates, calmDown } = await startTrigger();
  await demo.hold(urls.trigger);
  siren.toggle(on, listener);
  siren.toggle(off);
  siren.toggle(on);
  // The recorder has listed it anew, and so there is another object.
  new KZWEB2.Trigger(depot, 2).toggle(off, listener);
  await expect.poll(sentStates).toEqual(['on']);
  await demo.release(urls.trigger);
  await calmDown(false);
  // The first "on" and the last "off" are answered. The two commands between them were replaced
  // while they waited; they had no listener to tell. The number 2 and the text '2' lead to the
  // same switch, as ids are compared as text.
  expect(outcomes()).toEqual(['accepted', 'accepted']);
  expect(await sentStates()).toEqual(['on', 'off']);
});

test('an "on" that has waited through a sleep of the device is not sent any more, but an "off" is', async () => {
  const { demo, siren, listener, outcomes, sentStates, calmDown } = await startTrigger();
  const passNight = async () => {
    // A minute is far beyond the hold time, and it passes before the command that waits gets its
    // turn.
    vi.setSystemTime(Date.now() + 60_000);
    await demo.release(urls.trigger);
    await calmDown(false);
  };
  await demo.hold(urls.trigger);
  siren.toggle(off);
  siren.toggle(on, listener);
  await expect.poll(sentStates).toEqual(['off']);
  await passNight();
  // The "on" was never sent, yet its listener must hear something, and `unanswered` is what a
  // command gets that is given up without an answer.
  expect(outcomes()).toEqual(['unanswered']);
  expect(siren.state).toBe(unknown);

  await demo.hold(urls.trigger);
  siren.toggle(on, listener);
  siren.toggle(off);
  await expect.poll(sentStates).toEqual(['off', 'on']);
  await passNight();
  expect(await sentStates()).toEqual(['off', 'on', 'off']);
});

test('without a listener, a trigger is held whatever is answered, until it is released', async () => {
  const { demo, siren, sentStates, calmDown, passPeriod } = await startTrigger();
  await demo.answer(urls.trigger, { status: 500 });
  expect(siren.toggle()).toBe(on);
  for (let count = 0; count < 4; count += 1) {
    await calmDown(true);
    siren.state = off; // by a status that somebody has asked for
    await passPeriod();
    // The repetition sets the state again each time, so a status fetched in between cannot make a
    // held trigger look switched off for longer than a period.
    expect(siren.state).toBe(on);
  }
  await calmDown(true);
  siren.release();
  await calmDown(false);
  // The first "on" and four repetitions: without a listener, neither a failed answer nor lapsed
  // time ends the hold.
  expect(await sentStates()).toHaveLength(5);
});

test('a log-out ends a hold, and the switch that was made just before still arrives', async () => {
  const { depot, siren, sentStates, calmDown, passPeriod } = await startTrigger();
  siren.toggle(on);
  depot.logout();
  await calmDown(false);
  // A second look after a full period shows that no repetition was left behind. Ending the hold
  // with `release` would not do here, as that aborts the request under way.
  await passPeriod();
  await calmDown(false);
  expect(await sentStates()).toEqual(['on']);
});

test.each([
  { who: 'who listens finds the state unchanged', listener: () => undefined, state: off },
  { who: 'who does not finds the new one', listener: undefined, state: on },
])('where the web service has given no key, nothing is sent, and $who', async ({ listener, state }) => {
  const { service, siren, sentStates, calmDown } = await startTrigger();
  service.resourceKey = '';
  expect(() => siren.toggle(on, listener)).toThrow('CSRF enforced, passthrough will not work.');
  expect(siren.state).toBe(state);
  // The key is looked for before the repetition starts, so a switch that throws leaves no timer
  // behind.
  await calmDown(false);
  expect(await sentStates()).toEqual([]);
});
