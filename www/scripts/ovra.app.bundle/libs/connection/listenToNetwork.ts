import { followConnection } from '@brinmoor/renderer';
import { getConnectionType } from '../device/deviceNetwork';

/**
 * Tells when the device has changed to another kind of network, as from a mobile one to the Wi-Fi at home. The event "online" tells
 * only of the end of a gap, and some phones don't announce that either.
 *
 * @returns a way to look at once, to be used now and then: an iPhone knows its network, and tells nobody of another one
 */
export function listenToNetwork(onChange: () => void, signal: AbortSignal): () => void {
  /** The last kind that had a name, or "none" as long as the next one is no news. */
  let before = getKind();
  const look = () => {
    const [left, kind] = [before, getKind()];
    if (kind === 'none') return;
    before = kind;
    if (left !== 'none' && left !== kind) onChange();
  };
  const onOnline = () => {
    if (getKind() === 'none') before = 'none'; // announced before the phone knows which, and in use by then
  };
  window.addEventListener('online', onOnline, { signal });
  followConnection(look, signal);
  return look;
}

/** The generation of a mobile network changes all the time. */
const getKind = (): string => getConnectionType().replace(/^cell_.*/, 'cell');
