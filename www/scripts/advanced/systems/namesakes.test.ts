/*
 * Brings up two systems of one kind and follows which of them owns each name in `state.groups` and
 * `state.views`, while the service lists items apart, then as one, and after deletions. The steps
 * build on each other, since each answer meets what the lists already hold.
 */
import { expect, test } from 'vitest';
import { urls } from '../../api-v2/head/urls';
import { state } from '../state/state';
import { loadSystem } from './loadSystem';
import { StateManager } from './StateManager';
import { serviceLinks } from './serviceLinks';
import { keepSharedLists } from './sharedLists';
import { startDemoSystems } from './testing/startDemoSystems';

new StateManager();

test('what two systems have named alike stays apart, also when others go, and is one where the web service lists it as one', async () => {
  const { demo, service, first, second } = await startDemoSystems({ recorders: ['depot', 'depot'] });
  keepSharedLists(service);
  // Nobody has to log in to them, so that their sessions are called like themselves.
  const both = [first.server.id, second.server.id];
  // Gives one server id for each entry of that name, groups before views, taken from its first
  // item: two ids mean two separate entries.
  const ownersOf = (wanted: string) =>
    [...state.groups, ...state.views].flatMap(({ name, items }) =>
      name === wanted ? (items[0]?.serverId ?? '') : [],
    );
  await loadSystem(first);
  await expect.poll(() => ownersOf('Outside')).toEqual([first.server.id]);
  // Reversed, so that the item of the second system comes first and ownersOf names that system for
  // the common group.
  const items = both.toReversed().map((server) => ({ id: '1', server, type: 1 }));
  const together = { id: `${second.server.id}_/Outside`, name: 'Outside', items };
  await demo.answer({ path: urls.groups }, { body: { success: true, groups: [together] } });
  await loadSystem(second);
  await expect.poll(() => ownersOf('Outside')).toEqual([second.server.id]);
  await demo.answer({ path: urls.groups });
  const renewed = async () => {
    await Promise.all([serviceLinks.views?.join(), serviceLinks.groups?.join()]);
    return ownersOf('Outside');
  };
  await expect.poll(renewed).toEqual(both);

  for (const id of both) {
    await demo.deleteItem(id, 'views', 'Hall');
    await demo.deleteItem(id, 'groups', 'Office');
  }
  const areDoubted = () => serviceLinks.views?.isDoubted() && serviceLinks.groups?.isDoubted();
  // An array is truthy even when empty, so renewed() only has to finish here, and areDoubted()
  // alone decides.
  await expect.poll(async () => (await renewed()) && areDoubted()).toBe(true);
  expect(ownersOf('Everything')).toEqual(both);
  expect(ownersOf('Outside')).toEqual(both);

  // Both stand in the same answer, so they aren't merged as twins. Groups give [first, second] and
  // views the same again, hence four ids at the end.
  const shared = [both, both.toReversed()].map((servers) => ({
    id: `${servers[0]}_/Overview`,
    name: 'Overview',
    items: servers.map((server, slot) => ({ id: '1', server, type: 1, slot })),
  }));
  const Views = shared.map(({ id, ...view }) => view); // as earlier web services have them
  await demo.answer({ path: urls.groups }, { body: { success: true, groups: shared } });
  await demo.answer({ path: urls.getViewList }, { body: { success: true, Views, Folders: [] } });
  await expect.poll(async () => (await renewed()) && ownersOf('Overview')).toEqual([...both, ...both]);
});
