import { useStores } from '../../libs/useStores';
import ServiceStore from '../../stores/ServiceStore';
import { getServiceKey } from '../../types/StoreUtils';
import { Restore } from './Restore';
import { ServiceInitializer } from './ServiceInitializer';

/** Keeps every web service in use connected, once start-up is complete. Draws nothing. */
export function RuntimeInitializer() {
  const services = useStores(ServiceStore.getEnabledServices);
  return (
    <>
      <Restore />
      {services.map((service) => (
        <ServiceInitializer key={getServiceKey(service)} service={service} />
      ))}
    </>
  );
}
