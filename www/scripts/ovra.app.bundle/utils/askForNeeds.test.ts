/*
 * Runs `askForNeeds` against a test site and follows what searches for a view are told: 'awaited'
 * at first, then 'this' or 'none' once the recorders' lists allow an answer. Each test connects,
 * lets the clock run on so that the lists are older than the search, and only then starts looking.
 * The requests for the view list are counted as well, since asking too often is as wrong as not
 * asking.
 */
import { steadyNow } from '@brinmoor/chain';
import { expect, onTestFinished, test, vi } from 'vitest';
import { connectSite } from '../../../../test/browser/connectedSite';
import { serverNamed } from '../../../../test/browser/knownRecorders';
import * as KZWEB2 from '../../api-v2';
import { urls } from '../../api-v2/head/urls';
import { getListingState } from '../actions/listings';
import ServerActions from '../actions/ServerActions';
import ViewActions from '../actions/ViewActions';
import { followStores } from '../libs/followStores';
import { lookForTarget } from '../stores/aggregators/eventLinks';
import { askForNeeds } from './askForNeeds';

const { View } = KZWEB2.EventMonitorLinkTargetTypes;
const NORTH_GATE = 1;

/** Follows what the recorders tell of a view that an event is to show, from now on. */
function lookForView(name: string) {
  const target = new KZWEB2.EventMonitorLinkTarget('', name, View, '', ['Site']);
  const link = new KZWEB2.EventMonitorLink(null, null, 'link', null, target);
  const since = steadyNow();
  const answers: string[] = [];
  onTestFinished(
    followStores(() => {
      const { kind } = lookForTarget(new KZWEB2.EventMonitorLinkEvent(link), since);
      // Only changes are noted, so the list holds the whole course of the answers, however often
      // the stores report.
      if (kind !== answers.at(-1)) answers.push(kind);
    }),
  );
  // The array is handed out while it is still being filled, which is why the tests poll it.
  return answers;
}

async function connect(...recorders: ('northGate' | 'warehouse')[]) {
  const site = await connectSite({ recorders });
  onTestFinished(askForNeeds());
  vi.advanceTimersByTime(5000); // the lists are older than what is to be looked for
  return site;
}

test('what was made since is found, and only a new list says that something is missing, once', async () => {
  const { demo } = await connect('northGate');
  await demo.addItem(NORTH_GATE, 'views', 'Tuesday');
  const [made, missing] = [lookForView('Tuesday'), lookForView('Never')];
  await expect
    .poll(() => [made, missing])
    .toEqual([
      ['awaited', 'this'],
      ['awaited', 'none'],
    ]);
  // This exceeds the 4000 ms kept between two attempts, so the next search is served at once.
  vi.advanceTimersByTime(5000);
  const stillMissing = lookForView('Never'); // this answer is the same word by word
  await expect.poll(() => stillMissing).toEqual(['awaited', 'none']);
  // The first two searches share one request; the later one makes the second.
  expect(await demo.requests(urls.getViewList)).toHaveLength(2);
});

test('a recorder that takes long to answer is asked no second time', async () => {
  const { demo } = await connect('northGate');
  await demo.hold(urls.getViewList);
  const answers = lookForView('Never');
  await expect.poll(() => demo.requests(urls.getViewList)).toHaveLength(1);
  // The distance between attempts has passed, but the attempt still under way blocks another.
  vi.advanceTimersByTime(5000);
  await demo.release(urls.getViewList);
  await expect.poll(() => answers).toEqual(['awaited', 'none']);
  expect(await demo.requests(urls.getViewList)).toHaveLength(1);
});

test('a recorder that is silent is waited for, until it answers or is switched off', async () => {
  const { demo } = await connect('northGate', 'warehouse');
  await demo.hold({ path: '*', recorder: 12 });
  const answers = lookForView('Never');
  await expect.poll(() => demo.requests(urls.getViewList)).toHaveLength(2);
  expect(answers).toEqual(['awaited']);
  // North Gate's answer alone can't settle the search while Warehouse might still have the view;
  // switching Warehouse off leaves nobody to wait for.
  ServerActions.disableServer(serverNamed('Warehouse'));
  await expect.poll(() => answers).toEqual(['awaited', 'none']);
});

test('a list that is doubted says no to nothing', async () => {
  const { demo } = await connect('northGate');
  await demo.deleteItem(NORTH_GATE, 'views', 'Entrance');
  const answers = lookForView('Never');
  await expect.poll(() => demo.requests(urls.getViewList)).not.toEqual([]);
  // The renewed list lacks "Entrance", which was known before, so it is doubted and can't turn
  // 'awaited' into 'none'.
  await expect.poll(() => getListingState(serverNamed('North Gate'), ViewActions.fetchViews)).toBe('doubted');
  expect(answers).toEqual(['awaited']);
});
