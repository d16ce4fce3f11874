import { delay } from 'es-toolkit';
import { UxConstants } from './UxConstants';

/**
 * Loads what works in the background, by an `import()`. Without a network it is tried again until it is there, since nobody
 * would see that it is missing. It rejects when the signal ends the attempts.
 */
export async function loadPersistently<Code>(load: () => Promise<Code>, signal: AbortSignal): Promise<Code> {
  for (;;) {
    try {
      return await load();
    } catch {
      await delay(UxConstants.interval.medium, { signal });
    }
  }
}
