import { hurry } from '@brinmoor/chain';
import { tryAnew } from '@brinmoor/chain/sendInTurn';
import * as KZWEB2 from '../../api-v2';
import { getSourceKey, type Source, withOwner } from '../types/Source';

/** Has what was asked of a recorder or a web service asked once more, if it is silent: that may be lost. */
export function tryOnceMore(source: Source): void {
  if (source instanceof KZWEB2.Server) tryAnew(source.service.url(), source.sessionId);
  else tryAnew(source.url(), '');
}

/** Has all that is missing of a recorder or a web service asked for at once: somebody needs it, or it is there again. */
export function lookFor(source: Source): void {
  for (const each of withOwner(source)) {
    tryOnceMore(each);
    hurry(getSourceKey(each));
  }
}
