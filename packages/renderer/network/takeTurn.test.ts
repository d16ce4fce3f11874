/*
 * Fills every turn of one host, lets four more callers wait, and records the order in which they
 * are served.
 */
import { expect, test } from 'vitest';
import { REQUESTS_PER_HOST } from '../tuning';
import { takeTurn } from './takeTurn';

test('turns are given in order, first to those who go first', async () => {
  const { signal } = new AbortController();
  const take = (goesFirst?: boolean) => takeTurn('http://recorder.test/', signal, goesFirst);
  const running = await Promise.all(Array.from({ length: REQUESTS_PER_HOST }, () => take()));

  const order: string[] = [];
  const waiting = [
    { name: 'thumbnail', goesFirst: false },
    { name: 'doors', goesFirst: true },
    { name: 'picture', goesFirst: false },
    { name: 'zones', goesFirst: true },
  ].map(async ({ name, goesFirst }) => {
    const endTurn = await take(goesFirst);
    order.push(name);
    endTurn();
  });
  // Frees a single turn. Each waiting caller ends its own at once and so hands it to the next,
  // which makes the order strict.
  running[0]?.();
  await Promise.all(waiting);
  expect(order).toEqual(['doors', 'zones', 'thumbnail', 'picture']);
  for (const endTurn of running) endTurn();
});
