import { credentials } from '../../libs/device/credentials';
import { catchUp } from './catchUp';
import { sharedDocuments } from './documents';
import { followOtherWindows } from './followOtherWindows';
import { finishJournal } from './journal';
import { keepContainer } from './keepContainer';
import { getNamedSecrets } from './namedSecrets';
import { noteDocuments } from './noteDocuments';
import { ownTexts } from './ownTexts';
import { StorageManager } from './StorageManager';

/**
 * Brings back everything that outlives a run, and keeps it up to date until the returned function is called.
 * Await it before the first component is drawn. The order matters: documents refer to the vault, and the stores
 * expect the web services that the container hands over.
 */
export async function openStorage(): Promise<() => void> {
  await credentials.open(getNamedSecrets);
  finishJournal();
  ownTexts.open();
  const closeContainer = keepContainer();
  const storageManager = new StorageManager();
  const stopFollowing = followOtherWindows();
  if (credentials.state === 'waiting') noteDocuments();
  credentials.onOpen = catchUp;
  return () => {
    credentials.onOpen = undefined;
    storageManager.cleanup();
    closeContainer();
    stopFollowing();
    ownTexts.close();
    sharedDocuments.clear();
  };
}
