import { EventChecks } from './EventChecks';
import { EventDisplay } from './EventDisplay';

/** Receives the events of the active profile and shows them on the live page, until the returned function is called. */
export function runEventMonitoring(): () => void {
  const display = new EventDisplay();
  const checks = new EventChecks();
  return () => {
    checks.stop();
    display.stop();
  };
}
