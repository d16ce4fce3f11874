import type { PlaybackState } from '../PlaybackState';

export type FailureState = Extract<PlaybackState, 'retrievalError' | 'timeout' | 'noVideoAvailable'>;

/**
 * `refused`: the web service has answered, but without pictures. `loggedOut`: it wants a log-in, or allows nothing of the kind.
 * `silent`: nothing has come in time. `broken`: there was no answer that counts.
 */
export type Setback = 'refused' | 'loggedOut' | 'silent' | 'broken';

/** Why a stream can't go on. */
export class StreamFailure extends Error {
  constructor(
    readonly state: FailureState,
    readonly setback: Setback = state === 'timeout' ? 'silent' : 'refused',
    /** That of the answer, where there was one. */
    readonly status?: number,
  ) {
    super(state);
  }
}

/** The browser's own errors go no further than this: their texts may hold an address, and so a session id. */
export const stateOf = (error: unknown): FailureState =>
  error instanceof StreamFailure ? error.state : 'retrievalError';

export const setbackOf = (error: unknown): Setback =>
  error instanceof StreamFailure ? error.setback : 'broken';
