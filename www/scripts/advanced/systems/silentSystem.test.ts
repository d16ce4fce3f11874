/*
 * Runs two demo systems side by side and holds back everything the first one is asked. The second
 * must then still deliver its view, while the view already listed for the first stays and no list
 * counts as failed. After the release, the view lists have to be asked for with both systems named
 * again.
 */
import { expect, onTestFinished, test } from 'vitest';
import { urls } from '../../api-v2/head/urls';
import { state } from '../state/state';
import { loadSystem } from './loadSystem';
import { StateManager } from './StateManager';
import { keepSharedLists } from './sharedLists';
import { listsOf } from './systemLists';
import { startDemoSystems } from './testing/startDemoSystems';

new StateManager();

test('a system that hangs keeps its views, and keeps those of no other one away', async () => {
  const { demo, service, first, second } = await startDemoSystems({ recorders: ['depot', 'testRoom'] });
  keepSharedLists(service);
  const listed = () => state.views.map(({ name }) => name);
  await loadSystem(first);
  await expect.poll(listed).toContain('Office');
  const everything = { path: '*', recorder: first.server.id };
  await demo.hold(everything);
  await loadSystem(second);
  const polls = setInterval(() => void listsOf(first).devices.renew(), 500); // it is asked for something all the time
  onTestFinished(() => clearInterval(polls));
  await expect.poll(listed).toContain('Enlarged');
  expect(listed()).toContain('Office');
  expect(state.failedLists).toEqual(new Set());

  await demo.release(everything);
  // Takes the `s` entries of the latest view list request; two of them mean that one request
  // covers both systems.
  const asked = async () =>
    (await demo.requests(urls.getViewList)).at(-1)?.query.filter(([name]) => name === 's');
  await expect.poll(asked).toHaveLength(2);
});
