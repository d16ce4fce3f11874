import { subscribe } from '../core/bus';
import { oncePerTask } from '../core/oncePerTask';

/** Calls when cameras or maps may have other names, once the running task is over. Whoever says one reads it anew then. */
export function followNames(onChange: () => void, signal?: AbortSignal): void {
  const changeSoon = oncePerTask(() => signal?.aborted || onChange());
  for (const name of ['serverCamerasLoaded', 'serverCamerasUpdated', 'serverMapsLoaded'] as const) {
    subscribe(name, changeSoon, signal);
  }
}
