import { credentials } from '../../libs/device/credentials';
import { followOtherWindows } from './followOtherWindows';
import { finishJournal } from './journal';
import { keepContainer } from './keepContainer';
import { StorageManager } from './StorageManager';

/**
 * Brings back everything that outlives a run, and keeps it up to date until the returned function is called.
 * Await it before the first component is drawn. The order matters: documents refer to the vault, and the stores
 * expect the web services that the container hands over.
 */
export async function openStorage(): Promise<() => void> {
  await credentials.open();
  finishJournal();
  const closeContainer = keepContainer();
  const storageManager = new StorageManager();
  const stopFollowing = followOtherWindows();
  return () => {
    storageManager.cleanup();
    closeContainer();
    stopFollowing();
  };
}
