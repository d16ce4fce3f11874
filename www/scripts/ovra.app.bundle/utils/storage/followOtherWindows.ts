import { noop } from 'es-toolkit';
import { isBrowser } from '../../libs/device/device';
import { loadPersistently } from '../../libs/loadPersistently';
import { sharedDocuments } from './documents';
import { noteDocuments } from './noteDocuments';

/** Takes over what other windows of the browser write, until the returned function is called. */
export function followOtherWindows(): () => void {
  if (!isBrowser()) return noop;
  noteDocuments();
  const ending = new AbortController();
  const { signal } = ending;
  let turn = Promise.resolve();
  const follow = (event: Event) => {
    turn = turn
      .then(() => loadPersistently(() => import('./takeOver'), signal))
      .then(({ takeOver }) => takeOver(event, signal), noop);
  };
  addEventListener('storage', follow, { signal });
  document.addEventListener('visibilitychange', follow, { signal }); // a page that slept may have missed some
  return () => {
    ending.abort();
    sharedDocuments.clear();
  };
}
