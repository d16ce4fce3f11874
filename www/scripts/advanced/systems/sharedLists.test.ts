/*
 * Loads one system after the other and follows the views and folders that each
 * `serversViewsLoaded` message brings, to see that a folder keeps its id when the set of loaded
 * systems grows.
 */
import { expect, test } from 'vitest';
import type { View } from '../../api-v2/video/View';
import { subscribe } from '../core/bus';
import { loadSystem } from './loadSystem';
import { StateManager } from './StateManager';
import { keepSharedLists } from './sharedLists';
import { startDemoSystems } from './testing/startDemoSystems';

new StateManager();

test('a view stays in its folder, and stands there once, though another system changes the numbers of all folders', async () => {
  const { service, first, second } = await startDemoSystems({ recorders: ['depot', 'testRoom'] });
  keepSharedLists(service);
  let views: readonly View[] = [];
  const foldersOf = (wanted: string) =>
    views.flatMap(({ name, folder }) => (name === wanted ? (folder?.name ?? '') : []));
  const ids: unknown[] = [];
  subscribe('serversViewsLoaded', (_systems, listed, folders) => {
    views = listed;
    // Adds undefined while no folder Special is listed. The last check skips that with find, and
    // compares the first known id with the latest one.
    ids.push(folders.find(({ name }) => name === 'Special')?.id);
  });
  await loadSystem(second);
  await expect.poll(() => foldersOf('Enlarged')).toEqual(['Special']);
  await loadSystem(first);
  await expect.poll(() => foldersOf('Office')).toEqual(['Inside']);
  expect(foldersOf('Enlarged')).toEqual(['Special']);
  expect(ids.at(-1)).toBe(ids.find((id) => id !== undefined));
});
