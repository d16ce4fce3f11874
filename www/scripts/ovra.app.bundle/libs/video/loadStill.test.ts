/*
 * Checks how `loadStill` ends for different answers of a demo server, and how requests that get no
 * answer hold back the next one. Each test starts its own demo, queues the answers for one path in
 * order and loads through the returned `load`.
 */
import { expect, test } from 'vitest';
import type { Answer } from '../../../../../demo/steering';
import { startDemo } from '../../../../../test/browser/demo';
import { passTime, stopClock } from '../../../../../test/browser/stopClock';
import { loadStill } from './loadStill';

const PATH = 'picture';

async function start(...answers: Answer[]) {
  const demo = await startDemo({ anyOrigin: true });
  await demo.answer(PATH, ...answers);
  const load = (getName = () => 'any') =>
    loadStill(
      () => ({ url: `${demo.url}${PATH}?name=${getName()}`, isInCloud: false }),
      new AbortController().signal,
    );
  return { demo, load };
}

test.each<{ answer: string; given: Answer; outcome: string }>([
  { answer: '204', given: { status: 204 }, outcome: 'nothing recorded' },
  { answer: 'a refusal', given: { status: 403 }, outcome: 'failure' },
  { answer: 'an HTML page', given: { body: '<h1>Log in</h1>' }, outcome: 'failure' },
  { answer: 'nothing', given: { fault: 'drop' }, outcome: 'failure' },
])('$answer is a $outcome', async ({ given, outcome }) => {
  const { load } = await start(given);
  const found = await load().then(
    (picture) => (picture ? 'picture' : 'nothing recorded'),
    () => 'failure',
  );
  expect(found).toBe(outcome);
});

test('pictures that never come leave their turns, and what has waited is what is wanted by then', async () => {
  const silence: Answer = { fault: 'silence' };
  // The four silent answers take up the turns that can run at once, so the fifth load has to wait
  // and gets the 204.
  const { demo, load } = await start(silence, silence, silence, silence, { status: 204 });
  stopClock();
  const silent = [1, 2, 3, 4].map(() => load(() => 'any'));
  let wanted = 'first';
  const next = load(() => wanted);
  await expect.poll(() => demo.requests(PATH)).toHaveLength(4);
  // Changed while the fifth load waits: its request must carry this name, not the one `find` gave
  // first.
  wanted = 'second';
  // As long as the default timeout of `loadStill`, so all four silent loads reject and free their
  // turns.
  passTime(10_000);
  expect((await Promise.allSettled(silent)).map(({ status }) => status)).toEqual(Array(4).fill('rejected'));
  expect(await next).toBeUndefined();
  expect((await demo.requests(PATH))[4]?.query).toEqual([['name', 'second']]);
});
