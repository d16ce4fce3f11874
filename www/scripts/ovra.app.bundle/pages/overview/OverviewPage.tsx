import { useEffect, useState } from 'react';
import type * as KZWEB2 from '../../../api-v2';
import ServiceActions from '../../actions/ServiceActions';
import buttons from '../../common/textButton.module.css';
import { OemContent } from '../../libs/OemContent';
import { formatString } from '../../libs/UiUtils';
import { useStores } from '../../libs/useStores';
import APIFetchStore from '../../stores/APIFetchStore';
import ServerStore from '../../stores/ServerStore';
import { APIFetchState } from '../../types/APIFetchState';
import styles from './OverviewPage.module.css';
import { RecorderSection } from './RecorderSection';
import { WebServiceConnection } from './WebServiceConnection';

type OverviewPageProps = { service: KZWEB2.Service };

/** Every recorder and camera of a web service at a glance. */
export function OverviewPage({ service }: OverviewPageProps) {
  const [connection, setConnection] = useState<WebServiceConnection>();
  useEffect(() => {
    const opened = new WebServiceConnection(service);
    setConnection(opened);
    return () => opened.close();
  }, [service]);

  const { servers, state } = useStores([ServerStore, APIFetchStore], () => ({
    servers: ServerStore.getServers().filter((server) => server.service === service),
    state: APIFetchStore.getAPIFetchState(service, ServiceActions.fetchServers),
  }));

  return (
    <>
      <header className={styles.bar}>
        <h1>{OemContent.productName}</h1>
      </header>
      <main className={styles.page}>
        {state === APIFetchState.error ? (
          <div className={styles.notice} role="alert">
            <h2>{KZ._('The web service does not answer.')}</h2>
            <p>{formatString(KZ._('Nothing came back from {0}.'), [service.url()])}</p>
            <button type="button" className={buttons.textButton} onClick={() => connection?.start()}>
              {KZ._('Try again')}
            </button>
          </div>
        ) : (
          servers.map((server) => (
            <RecorderSection
              key={server.id}
              server={server}
              onLogIn={(username, password) => connection?.logIn(server, username, password)}
            />
          ))
        )}
        {state === APIFetchState.started && servers.length === 0 && (
          <p className={styles.notice} role="status">
            {KZ._('Looking for recorders ...')}
          </p>
        )}
        {state === APIFetchState.success && servers.length === 0 && (
          <div className={styles.notice}>
            <h2>{KZ._('No recorders')}</h2>
            <p>{KZ._('The web service has none to show.')}</p>
          </div>
        )}
      </main>
    </>
  );
}
