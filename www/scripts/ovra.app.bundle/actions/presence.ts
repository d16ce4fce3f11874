import { hurry, isSilent, noteAnswer, noteQuestion } from '@brinmoor/chain';
import { tryAnew } from '@brinmoor/chain/sendInTurn';
import * as KZWEB2 from '../../api-v2';
import { getSourceKey, type Source, withOwner } from '../types/Source';

/* What shows that a recorder is there again, or that somebody needs it. */

/** It is asked for something, whatever that is. */
export function turnTo(source: Source): void {
  withOwner(source).map(getSourceKey).forEach(noteQuestion);
}

/**
 * It has answered, whatever it was asked. After a silence, all that is missing of it is asked for at once.
 *
 * @param askedAt when, by `steadyNow`: who takes long for each answer was never silent, and will answer the rest as well
 */
export function hearFrom(source: Source, askedAt: number): void {
  seeVideoOf(source, askedAt);
  withOwner(source).map(getSourceKey).forEach(noteAnswer);
}

/** The same for its video, which may be back before anything else. */
export function seeVideoOf(source: Source, askedAt?: number): void {
  if (withOwner(source).some((each) => isSilent(getSourceKey(each), askedAt))) lookFor(source);
}

/** The user wants something of it now. What is missing of its web service is asked for as well. */
export function lookFor(source: Source): void {
  if (source instanceof KZWEB2.Server) tryAnew(source.service.url(), source.sessionId);
  withOwner(source).map(getSourceKey).forEach(hurry);
}
