import { followConnection } from '@brinmoor/renderer';
import { getConnectionType } from '../device/deviceNetwork';

/**
 * Tells when the device has changed to another kind of network without a gap, as from a mobile one to the Wi-Fi at home. The
 * event "online" tells only of the end of a gap.
 *
 * @returns a way to look at once, to be used now and then: an iPhone knows its network, and tells nobody of another one
 */
export function listenToNetwork(onChange: () => void, signal: AbortSignal): () => void {
  let before = getKind();
  const look = () => {
    const kinds = [before, getKind()];
    before = getKind();
    if (kinds[0] !== kinds[1] && !kinds.includes('none')) onChange();
  };
  followConnection(look, signal);
  return look;
}

/** The generation of a mobile network changes all the time. */
const getKind = (): string => getConnectionType().replace(/^cell_.*/, 'cell');
