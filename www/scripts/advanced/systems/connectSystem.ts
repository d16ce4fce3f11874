import type { SystemRecord } from '../core/records';

/**
 * How far a system is on the way to its cameras. `asking`: it wants a password that nobody has typed yet, also after the
 * user has closed the question. `failed`: the last attempt has ended without cameras, and nobody tries again by itself.
 */
export type Progress = 'idle' | 'asking' | 'loggingIn' | 'loading' | 'loaded' | 'failed';

/** Has a system loaded, after a log-in where one is needed. One that is already on the way goes on as it is. */
export function connectSystem(_system: SystemRecord): void {}

export const progressOf = ({ loaded }: SystemRecord): Progress => (loaded ? 'loaded' : 'idle');

/** Calls back whenever the progress of a system has changed, until the signal is aborted. */
export function followProgress(_handler: (system: SystemRecord) => void, _signal?: AbortSignal): void {}
