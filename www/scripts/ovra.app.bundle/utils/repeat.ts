import { type LinkState, Repetition } from '@brinmoor/chain';
import * as KZWEB2 from '../../api-v2';
import type { Source } from '../types/Source';
import { getServerKey, getServiceKey } from '../types/StoreUtils';
import { isReconnecting } from './managers/suspensions';

/**
 * Has something asked for again until a web service or a recorder has sent it. After a pause or a dead spot, a new log-in
 * comes first.
 */
export const repeat = (source: Source, getState: () => LinkState, ask: () => void): Repetition =>
  new Repetition({
    owner: source instanceof KZWEB2.Server ? getServerKey(source) : getServiceKey(source),
    getState,
    ask,
    isHeld: isReconnecting,
  });
