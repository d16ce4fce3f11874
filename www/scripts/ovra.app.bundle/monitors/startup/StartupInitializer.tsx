import { useEffect } from 'react';
import { runStartup } from './runStartup';
import { startIfKept } from './startIfKept';

/** Leads from the splash screen to the first page. Draws nothing. */
export function StartupInitializer() {
  useEffect(() => startIfKept(runStartup), []);
  return null;
}
