/*
 * Three callers queue up and the middle one aborts while waiting: it must reject, yet still hand
 * the turn on.
 */
import { expect, test } from 'vitest';
import { takeSharedTurn } from './takeSharedTurn';

test('the shared turn goes from one to the next, past those who have left', async () => {
  const order: string[] = [];
  const wait = async (name: string, { signal } = new AbortController()) => {
    const end = await takeSharedTurn(signal);
    order.push(name);
    return end;
  };
  const endFirst = await wait('first');
  const leaving = new AbortController();
  const second = wait('second', leaving);
  const third = wait('third');
  // Aborts before the first turn ends, so `second` finds its signal aborted when it wakes, and
  // lets `third` go on.
  leaving.abort(new Error('left'));
  endFirst();
  await expect(second).rejects.toThrow('left');
  (await third)();
  expect(order).toEqual(['first', 'third']);
});
