import { useEffect } from 'react';
import { useStores } from '../libs/useStores';
import EventMonitoringStore from '../stores/EventMonitoringStore';

/** Runs the active event-monitoring profile on the live page. What that takes loads with the first one. Draws nothing. */
export function EventMonitorEventsMonitor() {
  const isNeeded = useStores(
    [EventMonitoringStore],
    () =>
      EventMonitoringStore.getActiveProfileName() !== undefined ||
      EventMonitoringStore.getRestoreAction() !== undefined,
  );
  useEffect(() => (isNeeded ? startRuntime() : undefined), [isNeeded]);
  return null;
}

function startRuntime(): () => void {
  let stop: (() => void) | undefined;
  let isOver = false;
  import('../utils/eventMonitoring/runEventMonitoring').then(({ runEventMonitoring }) => {
    if (!isOver) stop = runEventMonitoring();
  });
  return () => {
    isOver = true;
    stop?.();
  };
}
