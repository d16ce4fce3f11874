import { noop } from 'es-toolkit';
import { endWriting } from '../../libs/device/endWriting';
import ApplicationStore from '../../stores/ApplicationStore';
import { CONTAINER_KEY } from './container';
import { JOURNAL_KEY } from './journal';
import { ownTexts } from './ownTexts';

/**
 * Hears when another tab of the browser resets all data, until the returned function is called. This one would bring much
 * of it back with the next thing that it writes, and its log-ins would go on: so it forgets everything as well. After a
 * restored backup, it begins anew with that.
 *
 * @param restart is to load the page anew
 */
export function followResets(restart: () => void): () => void {
  const onStorage = ({ key, newValue }: StorageEvent) => {
    if (key === JOURNAL_KEY && newValue?.trim()) {
      endWriting();
      ownTexts.forget();
      restart();
    }
    // Nothing but a reset removes the web services. There is no key where the user has the browser forget everything.
    const isReset = key === null || (key === CONTAINER_KEY && newValue === null);
    if (!isReset || ApplicationStore.isResetting()) return;
    endWriting();
    import('./resetInstallation')
      .then(({ joinReset }) => joinReset())
      .catch(noop) // without a network there is nobody to log out from
      .then(restart);
  };
  addEventListener('storage', onStorage);
  return () => removeEventListener('storage', onStorage);
}
