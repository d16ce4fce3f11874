import { useEffect } from 'react';
import { getPhoneShell } from '../host/phoneShell';
import { listenToReload, RELOAD_KEY } from '../host/webViewReload';
import { DeviceUtils } from '../libs/device/DeviceUtils';
import { Logger } from '../libs/Logger';

const logger = Logger.getLogger('ReloadMonitor');

/** Tells the log when the phone has reloaded the web view, which to the user looks like a crash. Draws nothing. */
export function ReloadMonitor() {
  useEffect(() => {
    if (!DeviceUtils.deviceSupportsStorageType('localStorage')) return;
    logLastReload();
    return listenToReload(handleReload);
  }, []);
  return null;
}

/** The log writes too late for a page that is about to go. Local storage writes at once. */
function handleReload(cause: number): void {
  localStorage.setItem(RELOAD_KEY, String(cause));
}

function logLastReload(): void {
  const cause = localStorage.getItem(RELOAD_KEY);
  if (!cause) return;
  const isForMemory = Number.parseInt(cause, 10) === getPhoneShell()?.reloadCauses?.memoryPressure;
  logger.warn(isForMemory ? 'reload due to memory warning' : 'reload due to unknown cause');
  localStorage.removeItem(RELOAD_KEY);
}
