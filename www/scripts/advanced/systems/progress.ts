import { publish } from '../core/bus';
import type { SystemRecord } from '../core/records';

/**
 * How far a system is on the way to its cameras. `asking`: it wants a password that nobody has typed yet, also after the
 * user has closed the question. `failed`: the last attempt has ended without cameras, and the next one comes by itself.
 */
export type Progress = 'idle' | 'asking' | 'loggingIn' | 'loading' | 'loaded' | 'failed';

/** One step of a system. Each is an object of its own, so that a late answer can tell whether it is still wanted. */
export type Step = { readonly is: Progress };

const steps = new WeakMap<SystemRecord, Step>();
const changes = new EventTarget();
let ended = 0;

export const progressOf = (system: SystemRecord): Progress => steps.get(system)?.is ?? 'idle';

export const isCurrent = (system: SystemRecord, step: Step): boolean => steps.get(system) === step;

/** Whether a log-in or a load is under way. */
export const isUnderWay = (system: SystemRecord): boolean =>
  ['loggingIn', 'loading'].includes(progressOf(system));

/** Takes a system to its next step, which ends whatever was under way. */
export function beginStep(system: SystemRecord, is: Progress): Step {
  const wasUnderWay = isUnderWay(system);
  const step = { is };
  steps.set(system, step);
  if (wasUnderWay && !isUnderWay(system)) queueMicrotask(countSystem); // after the messages about its end
  changes.dispatchEvent(new CustomEvent('change', { detail: system }));
  return step;
}

/** Tells that one more attempt to bring up a system has ended, or that there was nothing to try. */
export function countSystem(): void {
  ended += 1;
  publish('serversProcessed', ended);
}

/** Calls back whenever the progress of a system has changed, until the signal is aborted. */
export function followProgress(handler: (system: SystemRecord) => void, signal?: AbortSignal): void {
  changes.addEventListener('change', (event) => handler((event as CustomEvent<SystemRecord>).detail), {
    signal,
  });
}

/** Resolves once neither a log-in nor a load of the system is under way. */
export function waitForEnd(system: SystemRecord): Promise<void> {
  if (!isUnderWay(system)) return Promise.resolve();
  return new Promise((resolve) => {
    const following = new AbortController();
    followProgress((changed) => {
      if (changed !== system || isUnderWay(system)) return;
      following.abort();
      resolve();
    }, following.signal);
  });
}
