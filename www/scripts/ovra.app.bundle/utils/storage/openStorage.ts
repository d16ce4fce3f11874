import { noop } from 'es-toolkit';
import { credentials } from '../../libs/device/credentials';
import { beginLate } from '../../libs/loadPersistently';
import { stateContainer } from '../../stores/container/index';
import { getDocuments } from './container';
import { followOtherWindows } from './followOtherWindows';
import { finishJournal } from './journal';
import { keepContainer } from './keepContainer';
import { ownTexts } from './ownTexts';
import { StorageManager } from './StorageManager';

/**
 * Brings back everything that outlives a run, and keeps it up to date until the returned function is called.
 * Await it before the first component is drawn. The order matters: documents refer to the vault, and the stores
 * expect the web services that the container hands over.
 */
export async function openStorage(): Promise<() => void> {
  await credentials.open();
  finishJournal();
  ownTexts.open();
  const closeContainer = keepContainer();
  const storageManager = new StorageManager();
  const stopFollowing = followOtherWindows();
  const stopTrying = credentials.isLocked ? tryVaultAgain() : noop;
  return () => {
    storageManager.cleanup();
    closeContainer();
    stopFollowing();
    ownTexts.close();
    stopTrying();
  };
}

function tryVaultAgain(): () => void {
  const loaded = stateContainer.dispatch(getDocuments);
  return beginLate(async () => {
    const { reopenVault } = await import('./reopenVault');
    return () => reopenVault(loaded);
  });
}
