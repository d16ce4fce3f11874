import { useEffect } from 'react';
import { provideRegistrations } from '../actions/displayRegistrations';
import { useStores } from '../libs/useStores';
import VideoPushStore from '../stores/VideoPushStore';

const loadRegister = async () => (await import('./videoPush/registrations')).register;

/** Makes this device known as a display that others can send video to. Draws nothing. */
export function VideoPushRegistrationMonitor() {
  const isReceiving = useStores(VideoPushStore.getReceivingEnabled);
  useEffect(() => provideRegistrations(loadRegister), []);
  useEffect(() => {
    if (isReceiving) loadRegister().catch(() => undefined); // the first check for messages loads it as well
  }, [isReceiving]);
  return null;
}
