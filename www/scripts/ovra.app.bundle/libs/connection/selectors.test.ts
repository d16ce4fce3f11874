/*
 * Checks in which order the two selectors try candidates, which one they choose and whether they
 * stop the rest. `choose` hands them tests that end only on command, so that each row fixes the
 * order of events without real waiting times.
 */
import { expect, test } from 'vitest';
import { EagerSelector } from './EagerSelector';
import { LazySelector } from './LazySelector';

/**
 * A timer fires after all pending promise callbacks, so the selector has reacted to the last end
 * by then.
 */
const nextTurn = () => new Promise((resolve) => setTimeout(resolve));

/** Lets a selector choose among letters. Their tests end one after the other, as `ends` says: "b passes". */
async function choose(
  Selector: typeof LazySelector | typeof EagerSelector,
  cap: number,
  items: string,
  ends: string[],
) {
  const running = new Map<string, { passes(): void; fails(): void; breaks(): void }>();
  const seen = { tried: '', atOnce: 0, stopped: '' };
  const run = (name: string, signal?: AbortSignal) =>
    new Promise<boolean>((resolve, reject) => {
      running.set(name, { passes: () => resolve(true), fails: () => resolve(false), breaks: reject });
      signal?.addEventListener('abort', () => {
        // Only what is still running counts as stopped; one that has ended is gone from `running`.
        if (running.has(name)) seen.stopped += name;
      });
      seen.tried += name;
      seen.atOnce = Math.max(seen.atOnce, running.size);
    });
  // A list, since a choice of null must differ from no choice yet.
  const choices: unknown[] = [];
  const entries = [...items].map((item) => ({ item, args: [item] as [string] }));
  new Selector(cap, entries, run).select().then((chosen) => choices.push(chosen));
  for (const end of ends) {
    await nextTurn();
    // No choice may be made before the last end, so every row also proves when the selector
    // decides.
    expect(choices, `before "${end}"`).toEqual([]);
    const [name = '', how] = end.split(' ');
    running.get(name)?.[how as 'passes' | 'fails' | 'breaks']();
    // Removed in the same turn, before the selector can react. Otherwise its next candidate would
    // be counted beside the ended one, as a third with a cap of 2.
    running.delete(name);
  }
  await nextTurn();
  return { ...seen, choices };
}

// With "abcde" and a cap of 2, a and b start; b fails and c follows, a fails and d follows, c
// fails and e follows, then d passes. Where b passes first, its choice waits for a, but c and d
// are not tried any more.
test.each([
  { cap: 4, items: 'ab', ends: ['b passes', 'a passes'], choice: 'a', tried: 'ab' },
  { cap: 4, items: 'ab', ends: ['b passes', 'a fails'], choice: 'b', tried: 'ab' },
  { cap: 4, items: 'ab', ends: ['a breaks', 'b passes'], choice: 'b', tried: 'ab' },
  { cap: 4, items: 'ab', ends: ['a passes'], choice: 'a', tried: 'ab' },
  {
    cap: 2,
    items: 'abcde',
    ends: ['b fails', 'a fails', 'c fails', 'd passes'],
    choice: 'd',
    tried: 'abcde',
  },
  { cap: 2, items: 'abcd', ends: ['b passes', 'a fails'], choice: 'b', tried: 'ab' },
  { cap: 4, items: 'ab', ends: ['b fails', 'a fails'], choice: null, tried: 'ab' },
  { cap: 4, items: '', ends: [], choice: null, tried: '' },
])('the lazy selector, $cap at once, chooses $choice of "$items" when $ends', async (given) => {
  const seen = await choose(LazySelector, given.cap, given.items, given.ends);
  const atOnce = Math.min(given.cap, given.items.length);
  expect(seen).toEqual({ choices: [given.choice], tried: given.tried, atOnce, stopped: '' });
});

// The first to pass wins and the others are aborted: with "abcd", c is still running when d
// passes. A broken test counts as failed. The cap of 0 is what `selectLikelyAddress` passes for an
// empty list.
test.each([
  { cap: 3, items: 'abc', ends: ['b passes'], choice: 'b', tried: 'abc', stopped: 'ac' },
  {
    cap: 2,
    items: 'abcd',
    ends: ['b fails', 'a breaks', 'd passes'],
    choice: 'd',
    tried: 'abcd',
    stopped: 'c',
  },
  { cap: 2, items: 'abcd', ends: ['b passes'], choice: 'b', tried: 'ab', stopped: 'a' },
  { cap: 2, items: 'ab', ends: ['b fails', 'a fails'], choice: null, tried: 'ab', stopped: '' },
  { cap: 0, items: '', ends: [], choice: null, tried: '', stopped: '' },
])('the eager selector, $cap at once, chooses $choice of "$items" when $ends', async (given) => {
  const seen = await choose(EagerSelector, given.cap, given.items, given.ends);
  expect(seen).toEqual({
    choices: [given.choice],
    tried: given.tried,
    atOnce: given.cap,
    stopped: given.stopped,
  });
});
