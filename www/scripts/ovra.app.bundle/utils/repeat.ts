import { type LinkState, Repetition } from '@brinmoor/chain';
import { getSourceKey, type Source } from '../types/Source';
import { isReconnecting } from './managers/suspensions';

/**
 * Has something asked for again until a web service or a recorder has sent it. After a pause or a dead spot, a new log-in
 * comes first.
 */
export const repeat = (source: Source, getState: () => LinkState, ask: () => void): Repetition =>
  new Repetition({
    owner: getSourceKey(source),
    getState,
    ask,
    isHeld: isReconnecting,
  });
