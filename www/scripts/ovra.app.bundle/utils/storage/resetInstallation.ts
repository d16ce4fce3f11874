import { delay } from 'es-toolkit';
import ApplicationActions from '../../actions/ApplicationActions';
import { farewellsHeard } from '../../actions/farewells';
import { endWriting } from '../../libs/device/endWriting';
import { removeSharedFiles } from '../../libs/device/sharedFiles';
import { Logger } from '../../libs/Logger';
import { stateContainer } from '../../stores/container';
import { resetAllData } from './container';
import { emptyDatabases } from './emptyDatabases';
import { removeOwnEntries } from './ownEntries';

/** Milliseconds. A web service that doesn't answer must not keep the user from a fresh start. */
const PATIENCE = 5000;

/**
 * Removes everything that the application has kept on this device, and ends every log-in. What is stored goes at once:
 * ended at any moment after that, the next start is a first run. The page has to be loaded anew when this is done.
 *
 * @returns false where something may be left, which the next start tries to remove
 */
export async function resetInstallation(): Promise<boolean> {
  Logger.info('Resetting all data.');
  const shared = removeSharedFiles(Number.POSITIVE_INFINITY); // as long as it is known which they are
  endWriting();
  clearWebStorages();
  ApplicationActions.beginReset();
  const emptied = emptyDatabases(); // before the stores forget: the vault would remove one password after another
  forgetAll();

  const patience = delay(PATIENCE);
  const isEmpty = await emptied;
  clearWebStorages(); // another tab may have written something before it heard of this
  await Promise.race([Promise.all([farewellsHeard(), shared]), patience]);
  return isEmpty;
}

/**
 * Ends every log-in of this page, and forgets what it knows, after another tab has reset all data. That one removes what
 * is stored: by now, there may be something new. The page has to be loaded anew when this is done.
 */
export async function joinReset(): Promise<void> {
  endWriting();
  removeOwnEntries(sessionStorage); // each tab has its own
  ApplicationActions.beginReset();
  forgetAll();
  await Promise.race([farewellsHeard(), delay(PATIENCE)]);
}

/** The log-ins end with what the stores know. */
function forgetAll(): void {
  try {
    ApplicationActions.resetAllData();
    stateContainer.dispatch(resetAllData());
  } catch (reason) {
    Logger.error('reset the stores', reason); // what they still hold goes with the page
  }
}

function clearWebStorages(): void {
  try {
    for (const storage of [localStorage, sessionStorage]) removeOwnEntries(storage);
  } catch {
    // The user has forbidden the page to store anything.
  }
}
