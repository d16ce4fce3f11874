import { hear, hurry, hurryAfterSilence } from '@brinmoor/chain';
import { getSourceKey, type Source, withOwner } from '../types/Source';

/*
 * What shows that a recorder is there, or that somebody needs it. Whatever is missing of it is asked for at once then, and
 * whatever is missing of its web service, without which it can't answer.
 */

/** A recorder or a web service has answered. */
export const hearFrom = (source: Source): void => withOwner(source).map(getSourceKey).forEach(hear);

/** Its video has begun. */
export const seeVideoOf = (source: Source): void =>
  withOwner(source).map(getSourceKey).forEach(hurryAfterSilence);

/** The user wants something of it now. */
export const lookFor = (source: Source): void => withOwner(source).map(getSourceKey).forEach(hurry);
