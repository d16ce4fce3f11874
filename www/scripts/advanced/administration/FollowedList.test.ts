import { expect, test, vi } from 'vitest';
import { stopTimers } from '../../../../test/browser/stopTimers';
import { pubSubTopic } from '../../api-v2/head/channelTypes';
import { ResponseStatus } from '../../api-v2/ResponseStatus';
import { StateManager } from '../systems/StateManager';
import { SubscriptionManager } from '../systems/SubscriptionManager';
import { startDemoSystems } from '../systems/testing/startDemoSystems';
import { ConfigPage } from './ConfigPage';
import { FollowedList } from './FollowedList';

new StateManager();

/** A list of letters, which the recorder tells as `told` says. */
async function followLetters() {
  const { first } = await startDemoSystems({ recorders: ['depot'] });
  stopTimers();
  const page = new ConfigPage('page', document.createElement('div'), first.server.id);
  const letters = { told: 'abc', shown: '' };
  const followed = new FollowedList<string>(page, new SubscriptionManager(page.ending), {
    topic: pubSubTopic.devices,
    keyOf: (letter) => letter,
    read: (_server, callback) => callback(new ResponseStatus(true), [...letters.told]),
    pick: () => undefined,
    show: (items) => {
      letters.shown = items.join('');
    },
    onFailure: () => undefined,
  });
  page.show();
  expect(await followed.readAgain()).toBe(true);
  const read = async (told: string) => {
    letters.told = told;
    await followed.readAgain();
    return letters.shown;
  };
  return { letters, followed, read, pass: (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000) };
}

test('what a recorder leaves out stays until it has been asked for again and again', async () => {
  const { letters, followed, pass } = await followLetters();
  letters.told = 'c';
  expect(await followed.readAgain('a')).toBe(false); // nobody may write what isn't known
  expect(await followed.readAgain('c')).toBe(true);
  letters.told = 'abc';
  await pass(6);
  expect(letters.shown).toBe('abc');
  expect(await followed.readAgain('a')).toBe(true);

  letters.told = '';
  await followed.readAgain();
  await pass(20);
  expect(letters.shown).toBe('abc');
  await pass(10);
  expect(letters.shown).toBe('');
});

test('what this page has ended goes with the first answer that lacks it, and nothing else does', async () => {
  const { letters, followed, read } = await followLetters();
  followed.takeOver(['a', 'c', 'd']);
  expect(letters.shown).toBe('acd');
  expect(await read('abc')).toBe('acdb'); // the recorder hasn't carried it out yet
  expect(await read('c')).toBe('acd');
});

test('what this page may have ended goes with the next answer, or counts as before', async () => {
  const { followed, read } = await followLetters();
  followed.letGo('a');
  expect(await read('c')).toBe('bc');
  followed.letGo('b');
  expect(await read('bc')).toBe('bc'); // it was refused
  expect(await read('c')).toBe('bc');
});
