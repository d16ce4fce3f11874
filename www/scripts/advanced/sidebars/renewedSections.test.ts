/*
 * Runs the lists of the left column, the maps and the table of soft triggers against a demo
 * service, and checks what the page shows after changes there and which rows were written to. The
 * lists are built once, and the test then switches mode and section to bring each into view. A
 * pass depends on its order: let the rows settle, begin to watch them, renew without a change,
 * then rename, add and delete. A renamed item keeps its new name in later passes.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { passUntilBelieved } from '../../../../test/browser/passUntilBelieved';
import { stopTimers } from '../../../../test/browser/stopTimers';
import { publish } from '../core/bus';
import { mode, sidebar, sort } from '../core/types';
import { listMarked } from '../panels/map/listMarked';
import { SearchInputs } from '../search/inputs/SearchInputs';
import { state } from '../state/state';
import { loadSystem } from '../systems/loadSystem';
import { StateManager } from '../systems/StateManager';
import { serviceLinks } from '../systems/serviceLinks';
import { keepSharedLists } from '../systems/sharedLists';
import { listsOf } from '../systems/systemLists';
import { startDemoSystems } from '../systems/testing/startDemoSystems';
import { LiveGroupsList } from './LiveGroupsList';
import { LiveInputsList } from './LiveInputsList';
import { LiveMapsList } from './LiveMapsList';
import { LiveViewsList } from './LiveViewsList';
import { SoftTriggersTable } from './SoftTriggersTable';

const addPlace = () => document.body.appendChild(document.createElement('div'));

new StateManager();
for (const List of [LiveInputsList, LiveViewsList, LiveMapsList, LiveGroupsList])
  new List({ node: addPlace() });
new SearchInputs({ node: addPlace(), getOrder: () => sort.None });
const table = new SoftTriggersTable(addPlace());

const nameOf = (row: Element) => row.querySelector('.label, .name')?.textContent?.trim() ?? '';
const rows = () => page.getByRole('treeitem').elements();
/**
 * Needs fake timers, since Vitest refuses to advance real ones. Each call moves the clock on by a
 * second, so polling with it also brings out drawings that are still due.
 */
function names(): string[] {
  vi.advanceTimersByTime(1000); // what comes in quick succession is drawn together
  return rows().map(nameOf);
}

/** The names of the rows whose elements anything has been written to. */
function watchRows() {
  const touched = new Set<string>();
  const observer = new MutationObserver((records) => {
    for (const { target, attributeName, oldValue } of records) {
      // Writing the same value yields a record too, so a class set from "a" to "a" would count as
      // a touch without this check. It covers attributes only: text that is written anew counts
      // even when it reads the same.
      if (attributeName && target instanceof Element && target.getAttribute(attributeName) === oldValue)
        continue;
      // Text nodes have no `closest`, hence the step to the parent. The name is read when the
      // records arrive, after the writing, so a renamed row is noted under its new name.
      const row = (target instanceof Element ? target : target.parentElement)?.closest('[role=treeitem]');
      if (row) touched.add(nameOf(row));
    }
  });
  observer.observe(document.body, {
    subtree: true,
    childList: true,
    attributes: true,
    characterData: true,
    attributeOldValue: true,
  });
  onTestFinished(() => observer.disconnect());
  return touched;
}

// One test, since what keeps the lists never ends.
test('each section of the left column shows what has come, gone or been renamed, and touches no other row', async () => {
  const { demo, service, first: system } = await startDemoSystems({ recorders: ['depot'] });
  const { id } = system.server;
  stopTimers();
  keepSharedLists(service);
  await loadSystem(system);
  const { cameras, audio, triggers: softTriggers } = listsOf(system);
  const renew = () =>
    passUntilBelieved(() => {
      const { views, maps, groups } = serviceLinks;
      return Promise.all([cameras, audio, softTriggers, views, maps, groups].map((link) => link?.join()));
    });
  await renew();

  state.modes.main = mode.live;
  table.follow(true);
  const listTriggers = () =>
    page
      .getByRole('checkbox')
      .elements()
      .map(({ ariaLabel }) => ariaLabel);
  const listOnMaps = () => state.maps.flatMap(listMarked).map(({ item }) => item.name);
  await expect.poll(listTriggers).toEqual(['Open Main Gate', 'Siren', 'Yard Lights']);
  expect(listOnMaps()).toContain('Siren');
  await demo.deleteItem(id, 'triggers', 'Siren');
  await demo.changeItem(id, 'triggers', 'Yard Lights', { name: 'Flood Lights' });
  await renew();
  await expect.poll(() => listTriggers().toSorted()).toEqual(['Flood Lights', 'Open Main Gate']); // a pointer may rest there
  expect(listOnMaps()).not.toContain('Siren');
  table.follow(false);

  // Chosen once, ahead of the loop: the last line of the test checks that this choice outlives the
  // renaming of the camera.
  const canteen = system.cameras.filter((camera) => camera.name === 'Canteen');
  publish('tickSearchInputs', canteen, []);
  for (const [main, section, list, name] of [
    [mode.live, sidebar.cameras, 'cameras', 'Main Gate'],
    [mode.live, sidebar.cameras, 'audioDevices', 'Yard Microphone'],
    [mode.live, sidebar.views, 'views', 'Deliveries'],
    [mode.live, sidebar.groups, 'groups', 'Office'],
    [mode.live, sidebar.maps, 'maps', 'Ground Floor'],
    [mode.search, sidebar.cameras, 'cameras', 'Canteen'],
    [mode.search, sidebar.cameras, 'audioDevices', 'Reception Intercom'],
  ] as const) {
    state.modes.main = main;
    publish('modeChange', main);
    publish('sideBarChange', section);
    await expect.poll(names, { message: `${main} ${list}` }).toContain(name);
    const before = names();
    // Begins after `names` has brought out the drawings that were due, or these would count as
    // touches. Observers of earlier passes run until the test ends, but their sets are no longer
    // read.
    const touched = watchRows();
    await renew();
    expect([...touched], `${main} ${list} without a change`).toEqual([]);

    await demo.changeItem(id, list, name, { name: `${name} 2` });
    await renew();
    // The renamed item must keep its place: at the index where `before` has `Office`, `Office 2`
    // has to stand.
    await expect.poll(names).toEqual(before.map((old) => (old === name ? `${name} 2` : old)));
    // A group is known by its name alone, so that another name makes its rows anew.
    const own = list === 'groups' ? ['Reception', 'Office Corridor', 'Server Room'] : [];
    // A set keeps the order of insertion, so for groups the three rows must be noted ahead of the
    // renamed group.
    expect([...touched], `${main} ${list} renamed`).toEqual([...own, `${name} 2`]);

    await demo.addItem(id, list, `${name} 3`, `${name} 2`);
    await renew();
    await expect.poll(names).toContain(`${name} 3`);
    await demo.deleteItem(id, list, `${name} 3`);
    await renew();
    await expect.poll(names).not.toContain(`${name} 3`);
  }
  await expect.element(page.getByRole('treeitem', { name: 'Canteen 2' })).toBeChecked();
});
