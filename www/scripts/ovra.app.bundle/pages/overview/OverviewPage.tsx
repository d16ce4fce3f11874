import { OemContent } from '../../libs/OemContent';
import { useStores } from '../../libs/useStores';
import { ServiceInitializer } from '../../monitors/startup/ServiceInitializer';
import ServiceStore from '../../stores/ServiceStore';
import styles from './OverviewPage.module.css';
import { ServiceSection } from './ServiceSection';

/** Every web service of the user at a glance, with its recorders and cameras. */
export function OverviewPage() {
  const { keys, enabled } = useStores([ServiceStore], () => ({
    keys: ServiceStore.getServices().map(({ slug }) => slug),
    enabled: ServiceStore.getEnabledServices().map(({ slug }) => slug),
  }));

  return (
    <>
      {servicesOf(enabled).map((service) => (
        <ServiceInitializer key={service.slug} service={service} />
      ))}
      <header className={styles.bar}>
        <h1>{OemContent.productName}</h1>
      </header>
      <main className={styles.page}>
        {servicesOf(keys).map((service) => (
          <ServiceSection key={service.slug} service={service} />
        ))}
      </main>
    </>
  );
}

const servicesOf = (keys: readonly string[]) => keys.flatMap((key) => ServiceStore.getService(key) ?? []);
