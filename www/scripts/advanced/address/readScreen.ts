import { loadPersistently } from '../kit/loadLate';
import type { Restore } from './Restore';
import type { NoScreen, Screen } from './Screen';

/** What an address names, and what brings that back. */
export type ReadScreen = {
  readonly screen: Screen | NoScreen | undefined;
  readonly createRestore?: () => Restore;
};

/** Reads what stands behind the "#" of an address, and loads what that takes: no other page needs it. */
export async function readScreen(hash: string): Promise<ReadScreen> {
  const screen =
    (await loadPersistently(() => import('./readAddress')))?.readAddress(hash) ??
    (await loadPersistently(() => import('./legacyHashes')))?.readOlderAddress(hash);
  if (screen?.mode === 'live') {
    const part = await loadPersistently(() => import('./LiveRestore'));
    return { screen, createRestore: part && (() => new part.LiveRestore(screen)) };
  }
  if (screen?.mode === 'search') {
    const part = await loadPersistently(() => import('./SearchRestore'));
    return { screen, createRestore: part && (() => new part.SearchRestore(screen)) };
  }
  return { screen };
}
