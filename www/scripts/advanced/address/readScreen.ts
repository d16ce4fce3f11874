import { loadPersistently } from '../kit/loadLate';
import { followNumbers } from './followNumbers';
import { LiveRestore } from './LiveRestore';
import type { Restore } from './Restore';
import { readAddress } from './readAddress';
import type { NoScreen, Screen } from './Screen';

/** What an address names, and what brings that back. */
export type ReadScreen = {
  readonly screen: Screen | NoScreen | undefined;
  readonly createRestore?: () => Restore;
};

/** Reads what stands behind the "#" of an address, and loads what only few need of that. */
export async function readScreen(hash: string): Promise<ReadScreen> {
  const screen =
    readAddress(hash) ?? (await loadPersistently(() => import('./legacyHashes')))?.readOlderAddress(hash);
  if (screen?.mode === 'live') return { screen, createRestore: () => new LiveRestore(followNumbers(screen)) };
  if (screen?.mode === 'search') {
    const part = await loadPersistently(() => import('./SearchRestore'));
    return { screen, createRestore: part && (() => new part.SearchRestore(followNumbers(screen))) };
  }
  return { screen };
}
