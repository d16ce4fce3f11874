import { useEffect } from 'react';
import type * as KZWEB2 from '../../../api-v2';
import ServiceActions from '../../actions/ServiceActions';
import buttons from '../../common/textButton.module.css';
import { withServiceAggregator } from '../../libs/aggregators/Service';
import { getServerKey } from '../../libs/StoreUtils';
import { useStores } from '../../libs/useStores';
import store from '../../store';
import { setWebServiceAuth } from '../../store/service';
import ServerStore from '../../stores/ServerStore';
import ServiceStore from '../../stores/ServiceStore';
import SystemAlertsStore from '../../stores/SystemAlertsStore';
import { describeService } from './describeService';
import { LoginForm } from './LoginForm';
import { RecorderSection } from './RecorderSection';
import styles from './ServiceSection.module.css';
import { StateText } from './StateText';

type ServiceSectionProps = { service: KZWEB2.Service };

/** A web service with its state, and its recorders or the way to them. */
export function ServiceSection({ service }: ServiceSectionProps) {
  useEffect(() => {
    service.jpegForwarding.enabled = false; // a page full of small pictures must not load them in full size
  }, [service]);

  const stores = withServiceAggregator([ServerStore, SystemAlertsStore]);
  const { name, state, serverKeys } = useStores(stores, () => ({
    name: service.name,
    state: describeService(service),
    serverKeys: ServerStore.getServersForService(service).map((server) => getServerKey(server)),
  }));

  return (
    <section className={styles.service} aria-label={name}>
      <div>
        <h2>{name}</h2>
        <StateText state={state} />
        {state.remedy === 'logIn' && (
          <LoginForm
            username={ServiceStore.getUserData(service)?.authUsername}
            onLogIn={(username, password) =>
              store.dispatch(setWebServiceAuth(service.slug, true, username, password))
            }
          />
        )}
        {state.remedy === 'tryAgain' && (
          <button type="button" className={buttons.textButton} onClick={() => tryAgain(service)}>
            {KZ._('Try again')}
          </button>
        )}
      </div>
      {serverKeys.map((key) => {
        const server = ServerStore.getServerByKey(key);
        return server && <RecorderSection key={key} server={server} />;
      })}
    </section>
  );
}

/** Switched off and on, a web service begins anew. */
function tryAgain(service: KZWEB2.Service): void {
  ServiceActions.disableService.defer(service);
  ServiceActions.enableService.defer(service);
}
