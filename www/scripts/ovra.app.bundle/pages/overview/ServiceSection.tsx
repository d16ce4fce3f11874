/*
 * Shows one web service and, while it is enabled, keeps it connected by mounting
 * ServiceConnection. As long as no recorder is known, the state of the service stands there with
 * its own log-in or a button; after that, each recorder gets a section and speaks for itself. A
 * log-in is dispatched to the store, while a restart goes through the deferred actions of the
 * service.
 */
import { useEffect } from 'react';
import type * as KZWEB2 from '../../../api-v2';
import ServiceActions from '../../actions/ServiceActions';
import { Header } from '../../common/pageSections/Header';
import { withServiceAggregator } from '../../libs/aggregators/Service';
import { getServerKey } from '../../libs/StoreUtils';
import { useStores } from '../../libs/useStores';
import store from '../../store';
import { setWebServiceAuth } from '../../store/service';
import ServerStore from '../../stores/ServerStore';
import ServiceStore from '../../stores/ServiceStore';
import { Connection } from './Connection';
import { describeService } from './describeService';
import { RecorderSection } from './RecorderSection';
import { ServiceConnection } from './ServiceConnection';
import styles from './ServiceSection.module.css';

type ServiceSectionProps = { service: KZWEB2.Service };

/** A web service with its recorders, or else with its state and the way to them. */
export function ServiceSection({ service }: ServiceSectionProps) {
  // This is set on the service object itself and stays so after the section is gone.
  useEffect(() => {
    service.jpegForwarding.enabled = false; // a page full of small pictures must not load them in full size
  }, [service]);

  const { name, state, isEnabled, serverKeys } = useStores(withServiceAggregator([ServerStore]), () => ({
    name: service.name,
    state: describeService(service),
    isEnabled: ServiceStore.isEnabled(service),
    serverKeys: ServerStore.getServersForService(service).map((server) => getServerKey(server)),
  }));
  // The log-in of the web service itself; those of its recorders are kept apart, in the
  // ServerStore.
  const { authUsername, authPassword } = ServiceStore.getUserData(service) ?? {};

  return (
    <section className={styles.service} aria-label={name}>
      {isEnabled && <ServiceConnection service={service} />}
      <Header className={styles.name}>{name}</Header>
      {serverKeys.length === 0 && (
        <div>
          <Connection
            state={state}
            username={authUsername}
            password={authPassword}
            onLogIn={(...login) => store.dispatch(setWebServiceAuth(service.slug, true, ...login))}
            onRestart={() => restart(service)}
          />
        </div>
      )}
      {serverKeys.map((key) => {
        // The list holds keys, so the recorder is looked up when it is drawn; a key that has none
        // draws nothing.
        const server = ServerStore.getServerByKey(key);
        return server && <RecorderSection key={key} server={server} />;
      })}
    </section>
  );
}

/** Switched off and on, a web service begins anew. */
function restart(service: KZWEB2.Service): void {
  // Switching off takes ServiceConnection away, and switching on mounts a new one, whose effects
  // connect again. That needs a drawing between the two, hence two deferred calls.
  ServiceActions.disableService.defer(service);
  ServiceActions.enableService.defer(service);
}
