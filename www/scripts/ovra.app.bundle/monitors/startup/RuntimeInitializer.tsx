/*
 * Mounts one ServiceInitializer per enabled web service and, while mounted, moves on from a poor
 * start page.
 */
import { useEffect } from 'react';
import { useStores } from '../../libs/useStores';
import ServiceStore from '../../stores/ServiceStore';
import { getServiceKey } from '../../types/StoreUtils';
import { ServiceInitializer } from './ServiceInitializer';
import { followStartPage } from './StartPage';

/** Keeps every web service in use connected. Draws nothing. */
export function RuntimeInitializer() {
  const services = useStores(ServiceStore.getEnabledServices);
  useEffect(followStartPage, []);
  // The key keeps the others mounted when one service is switched off.
  return services.map((service) => <ServiceInitializer key={getServiceKey(service)} service={service} />);
}
