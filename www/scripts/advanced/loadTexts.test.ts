/*
 * Checks how often loadTexts reloads an untouched page whose texts come late. Reloads are caught
 * in the navigate event, counted and prevented, so the test's own page stays. Each start plays one
 * late arrival, and the note that limits the reloads lives in the history state between them.
 */
import { hurry } from '@brinmoor/chain';
import { expect, onTestFinished, test } from 'vitest';
import { loadTexts } from './loadTexts';

test('an untouched page whose texts always come late begins anew for them only once', async () => {
  let reloads = 0;
  const hold = (event: NavigateEvent) => {
    if (event.navigationType !== 'reload') return;
    reloads += 1;
    event.preventDefault();
  };
  const [before, { state }] = [globalThis.KZ, history];
  navigation.addEventListener('navigate', hold);
  onTestFinished(() => {
    navigation.removeEventListener('navigate', hold);
    globalThis.KZ = before;
    // The note in the state would otherwise outlast the test.
    history.replaceState(state, '');
  });
  const nextTask = () => new Promise((resolve) => setTimeout(resolve));
  /** The first attempt fails, and the second one succeeds. */
  const start = async () => {
    globalThis.KZ = undefined;
    await loadTexts();
    globalThis.KZ = { localization: { lang: 'de' } };
    const isAnswered = new Promise((resolve) => {
      for (const end of ['load', 'error'])
        document.head.addEventListener(end, resolve, { capture: true, once: true });
    });
    hurry();
    await isAnswered;
    await nextTask();
  };
  await start();
  expect(reloads).toBe(1);
  await start();
  expect(reloads).toBe(1);
  // The language is still set from the last start, so this clears the note, and the next late
  // arrival may reload again.
  await loadTexts(); // now they are there in time
  await start();
  expect(reloads).toBe(2);
});
