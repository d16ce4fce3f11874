import { subscribe } from '../core/bus';
import type { MessageName } from '../core/messages';
import { oncePerTask } from '../core/oncePerTask';

/** What may bring other names. */
const changes = [
  'serverCamerasLoaded',
  'serverCamerasUpdated',
  'serverAudioInputsLoaded',
  'serverMapsLoaded',
  'systemNameChanged',
] as const satisfies readonly MessageName[];

/**
 * Calls when systems, cameras, microphones or maps may have other names, once the running task is over. Whoever says one reads it
 * anew then.
 */
export function followNames(onChange: () => void, signal?: AbortSignal): void {
  const changeSoon = oncePerTask(() => signal?.aborted || onChange());
  for (const name of changes) subscribe(name, changeSoon, signal);
}
