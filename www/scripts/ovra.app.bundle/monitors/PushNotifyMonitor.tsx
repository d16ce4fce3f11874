import { useEffect } from 'react';
import { getPhoneShell } from '../host/phoneShell';
import { beginLate } from '../libs/loadPersistently';
import { useStores } from '../libs/useStores';
import StartupStore from '../stores/StartupStore';

const loadListening = async () => (await import('./notifications/listenToPushNetwork')).listenToPushNetwork;

/** Connects the application with the phone's push network, which tells then what has come before. Draws nothing. */
export function PushNotifyMonitor() {
  // Some phones tell what they are only while the application starts, so every step of the start is a reason to look.
  const isDeviceKnown = useStores(() => {
    StartupStore.getState();
    return getPhoneShell()?.device !== undefined;
  });
  useEffect(() => (isDeviceKnown ? beginLate(loadListening) : undefined), [isDeviceKnown]);
  return null;
}
