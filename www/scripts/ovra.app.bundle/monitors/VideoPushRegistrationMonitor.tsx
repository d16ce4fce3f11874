import { useEffect } from 'react';
import { provideRegistrations } from '../actions/displayRegistrations';
import VideoPushActions from '../actions/VideoPushActions';
import { generateGuid } from '../libs/GeneralUtils';
import { useStores } from '../libs/useStores';
import VideoPushStore from '../stores/VideoPushStore';

const loadRegister = async () => (await import('./videoPush/registrations')).register;

/** Makes this device known as a display that others can send video to. Draws nothing. */
export function VideoPushRegistrationMonitor() {
  const { isReceiving, hasGuid } = useStores([VideoPushStore], () => ({
    isReceiving: VideoPushStore.getReceivingEnabled(),
    hasGuid: VideoPushStore.getGuid() !== '',
  }));
  useEffect(() => {
    if (!hasGuid) VideoPushActions.setGuid.defer(generateGuid());
  }, [hasGuid]);
  useEffect(() => provideRegistrations(loadRegister), []);
  useEffect(() => {
    if (isReceiving) void loadRegister();
  }, [isReceiving]);
  return null;
}
