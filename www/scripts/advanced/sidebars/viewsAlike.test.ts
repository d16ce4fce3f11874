/*
 * Clicks through a live list of views on demo systems, and checks which row is marked and which
 * cameras the panels then hold. The list is served twice, the second time without `hall` and with
 * the other two swapped, so neither a name nor a place in the list is enough to tell the views
 * apart.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { urls } from '../../api-v2/head/urls';
import { publish } from '../core/bus';
import { mode, sidebar } from '../core/types';
import { PanelManager } from '../panels/PanelManager';
import { state } from '../state/state';
import { loadSystem } from '../systems/loadSystem';
import { StateManager } from '../systems/StateManager';
import { serviceLinks } from '../systems/serviceLinks';
import { keepSharedLists } from '../systems/sharedLists';
import { startDemoSystems } from '../systems/testing/startDemoSystems';
import { LiveViewsList } from './LiveViewsList';

new StateManager();

test('of two views that are named alike and begin with the same system, each row opens its own, and has the mark alone', async () => {
  const [container, node] = [document.createElement('div'), document.createElement('div')];
  document.body.append(container, node);
  new PanelManager({ container });
  new LiveViewsList({ node });
  publish('modeChange', mode.live);
  publish('sideBarChange', sidebar.views);

  const { demo, service, first, second } = await startDemoSystems({ recorders: ['depot', 'depot'] });
  // A camera's place among the arguments picks both its system and its slot: `viewOf('Overview',
  // 257, 514)` puts 257 of `first` in slot 0 and 514 of `second` in slot 1.
  const viewOf = (name: string, ...cameras: number[]) => ({
    name,
    items: cameras.map((id, slot) => ({ id, server: [first, second][slot]?.server.id, type: 1, slot })),
  });
  const [north, south, hall] = [
    viewOf('Overview', 257, 513),
    viewOf('Overview', 257, 514),
    viewOf('Hall', 257),
  ];
  const answer = (...Views: object[]) =>
    demo.answer({ path: urls.getViewList }, { body: { success: true, Views, Folders: [] } });
  await answer(hall, north, south);
  keepSharedLists(service);
  await Promise.all([first, second].map((system) => loadSystem(system)));

  const rows = page.getByRole('treeitem', { name: 'Overview' });
  const marks = () => rows.elements().map(({ ariaSelected }) => ariaSelected);
  // Empty panels are -1 and drop out, so only ids remain, in panel order.
  const shown = () =>
    state.currentPanelItems.items.flatMap((item) => (item !== -1 && 'id' in item ? item.id : []));
  await expect.poll(marks).toEqual(['false', 'false']);
  await rows.nth(1).click();
  await expect.poll(marks).toEqual(['false', 'true']);
  await expect.poll(shown).toEqual(['257', '514']);

  // One that is missing isn't believed to be gone yet, and the others have changed places.
  await answer(south, north);
  // Each poll waits for a request under way or starts another, so the marks are read after an
  // answer has ended.
  const renewed = async () => {
    await serviceLinks.views?.join();
    return marks();
  };
  // The view with 514 is still on the panels but is listed first now, so the mark has to move up
  // with it.
  await expect.poll(renewed).toEqual(['true', 'false']);
  expect(state.views.map(({ name }) => name)).toEqual(['Hall', 'Overview', 'Overview']);
  // The same place now holds the view with 513.
  await rows.nth(1).click();
  await expect.poll(marks).toEqual(['false', 'true']);
  await expect.poll(shown).toEqual(['257', '513']);
});
