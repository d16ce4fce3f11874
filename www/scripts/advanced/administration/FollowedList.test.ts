/*
 * Checks how a followed list settles what a recorder tells against what it told before and what
 * was changed here. Each test starts from abc, one letter an item, sets what is told next, reads
 * again or lets fake time pass, and compares the letters last shown. An order is announced to the
 * list before it is ended, because its outcome decides what stays.
 */
import { expect, test, vi } from 'vitest';
import { stopTimers } from '../../../../test/browser/stopTimers';
import { pubSubTopic } from '../../api-v2/head/channelTypes';
import { ResponseStatus } from '../../api-v2/ResponseStatus';
import { StateManager } from '../systems/StateManager';
import { SubscriptionManager } from '../systems/SubscriptionManager';
import { startDemoSystems } from '../systems/testing/startDemoSystems';
import { ConfigPage } from './ConfigPage';
import { FollowedList } from './FollowedList';
import { Order } from './Order';

new StateManager();

/** A list of letters, which the recorder tells as `told` says. */
async function followLetters() {
  const { first } = await startDemoSystems({ recorders: ['depot'] });
  stopTimers();
  const page = new ConfigPage('page', document.createElement('div'), first.server.id);
  const letters = { told: 'abc', shown: '' };
  const followed = new FollowedList<string>(page, new SubscriptionManager(page.ending), {
    topic: pubSubTopic.devices,
    // Case doesn't count, so a change from c to C keeps the key of the item.
    keyOf: (letter) => letter.toLowerCase(),
    read: (_server, callback) => callback(new ResponseStatus(true), [...letters.told]),
    pick: () => undefined,
    show: (items) => {
      letters.shown = items.join('');
    },
    onFailure: () => undefined,
  });
  // While the page is hidden, readAgain gives 'failed' without asking.
  page.show();
  expect(await followed.readAgain()).toBe('whole');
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
  // The list still holds abc while only c is told: a is listed but untold, hence lacking, whereas
  // c is in both.
  expect(await followed.readAgain('a')).toBe('lacking'); // nobody may write what isn't known
  expect(await followed.readAgain('c')).toBe('whole');
  letters.told = 'abc';
  await pass(6);
  expect(letters.shown).toBe('abc');
  expect(await followed.readAgain('a')).toBe('whole');

  letters.told = '';
  await followed.readAgain();
  await pass(20);
  expect(letters.shown).toBe('abc');
  await pass(10);
  expect(letters.shown).toBe('');
});

test('what was changed here shows at once, and stays although older lists come, until several in a row deny it', async () => {
  const { letters, followed, read, pass } = await followLetters();
  // Without `replaces` an item is added, without `becomes` one is removed.
  const order = (replaces?: string, becomes?: string) => {
    const sent = new Order(becomes);
    followed.expect(sent, { replaces, becomes });
    return sent;
  };
  const renaming = order('a', 'd');
  order('c').end('confirmed');
  order(undefined, 'e').end('confirmed');
  // c has gone and e has come, but a keeps its name until the renaming is confirmed.
  expect(letters.shown).toBe('abe');
  renaming.end('confirmed');
  expect(letters.shown).toBe('dbe');
  // The older abc is shown with all three changes applied to it: a as d, c left out, e added.
  expect(await read('abc')).toBe('dbe');
  expect(await read('bde')).toBe('bde');
  expect(await read('be')).toBe('bde'); // what somebody else may have ended is doubted

  order('b').end('confirmed');
  letters.told = 'bde';
  await followed.readAgain();
  await pass(4);
  expect(letters.shown).toBe('de');
  // The recorder goes on telling b, which in the end outweighs the confirmed removal.
  await pass(30);
  expect(letters.shown).toBe('bde');
});

test('what may have been ended here goes with the first list that lacks it, unless it was refused', async () => {
  const { followed, read } = await followLetters();
  const end = (letter: string) => {
    const order = new Order(undefined);
    followed.expect(order, { replaces: letter });
    return order;
  };
  end('a').end('unanswered');
  expect(await read('abc')).toBe('abc');
  // One list without a is enough, as its removal may have worked; b is missing too, but no order
  // explains that.
  expect(await read('c')).toBe('bc');
  end('b').end('refused');
  expect(await read('c')).toBe('bc');
  for (const becomes of ['C', 'd']) {
    const change = new Order(becomes);
    followed.expect(change, { replaces: 'c', becomes });
    change.end('unanswered');
  }
  // Neither order explains a missing c: C has the same key, and d isn't in the list either.
  expect(await read('b')).toBe('bc');
});
