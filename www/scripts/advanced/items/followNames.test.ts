/*
 * Renames an item in a demo system, once for cameras and once for audio, and waits until a
 * follower of names has read the new one.
 */
import { expect, onTestFinished, test } from 'vitest';
import type { Camera } from '../../api-v2/video/Camera';
import { loadSystem } from '../systems/loadSystem';
import { StateManager } from '../systems/StateManager';
import { listsOf } from '../systems/systemLists';
import { startDemoSystems } from '../systems/testing/startDemoSystems';
import { followNames } from './followNames';

new StateManager();

test.each(['cameras', 'audio'] as const)(
  'whoever says the names of %s hears that one has changed',
  async (list) => {
    const { demo, first } = await startDemoSystems({ recorders: ['depot'] });
    await loadSystem(first);
    await listsOf(first)[list].ask();
    const [item] = first[list] as Pick<Camera, 'name'>[];
    const ending = new AbortController();
    onTestFinished(() => ending.abort());
    // Changes only in the callback below, which reads the item fetched before the renaming: the
    // test passes only if that very object gets the new name.
    let said = item?.name ?? '';
    followNames(() => {
      said = item?.name ?? '';
    }, ending.signal);
    await demo.changeItem(first.server.id, list === 'audio' ? 'audioDevices' : list, said, {
      name: 'Renamed',
    });
    // Not awaited, since the poll waits for the outcome.
    void listsOf(first)[list].ask();
    await expect.poll(() => said).toBe('Renamed');
  },
);
