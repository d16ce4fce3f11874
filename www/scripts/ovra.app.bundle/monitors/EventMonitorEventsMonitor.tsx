import { noop } from 'es-toolkit';
import { useEffect } from 'react';
import { loadPersistently } from '../libs/loadPersistently';
import { useStores } from '../libs/useStores';
import EventMonitoringStore from '../stores/EventMonitoringStore';

/** Runs the active event-monitoring profile on the live page. What that takes loads with the first one. Draws nothing. */
export function EventMonitorEventsMonitor() {
  const isNeeded = useStores(
    () => EventMonitoringStore.getActiveProfileName() !== undefined || EventMonitoringStore.hasLivePage(),
  );
  useEffect(() => (isNeeded ? startRuntime() : undefined), [isNeeded]);
  return null;
}

function startRuntime(): () => void {
  const ending = new AbortController();
  loadPersistently(() => import('../utils/eventMonitoring/runEventMonitoring'), ending.signal).then(
    ({ runEventMonitoring }) => {
      if (!ending.signal.aborted) ending.signal.addEventListener('abort', runEventMonitoring());
    },
    noop, // it is no longer needed
  );
  return () => ending.abort();
}
