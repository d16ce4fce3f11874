import type { PlaybackState } from '../PlaybackState';

export type FailureState = Extract<PlaybackState, 'retrievalError' | 'timeout' | 'noVideoAvailable'>;

/** Why a stream can't go on. */
export class StreamFailure extends Error {
  constructor(readonly state: FailureState) {
    super(state);
  }
}

/** The browser's own errors go no further than this: their texts may hold an address, and so a session id. */
export const stateOf = (error: unknown): FailureState =>
  error instanceof StreamFailure ? error.state : 'retrievalError';
