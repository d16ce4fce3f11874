import { Page } from '../../common/components/page/Page';
import { PageSection } from '../../common/pageSections/PageSection';
import { PageSectionItem } from '../../common/pageSections/PageSectionItem';
import { MenuButton } from '../../header/MenuButton';
import { Toolbar } from '../../header/Toolbar';
import { useStores } from '../../libs/useStores';
import SystemAlertsStore from '../../stores/SystemAlertsStore';
import { getServerKey, getServiceKey } from '../../types/StoreUtils';
import styles from './SystemAlertsPage.module.css';

/** What is wrong with each web service and its recorders. So far an alert can only be read. */
export function SystemAlertsPage() {
  const alerts = useStores([SystemAlertsStore], SystemAlertsStore.getConfigAlerts);
  const toolbar = <Toolbar left={[<MenuButton key="menu" />]} title={KZ._('System Alerts')} />;
  return (
    <Page pageName="systemAlerts" header={toolbar}>
      {alerts.length === 0 ? (
        <p className={styles.none}>{KZ._('There are no alerts at this time.')}</p>
      ) : (
        <PageSection header={KZ._('Connection Errors')}>
          {alerts.flatMap(({ service, errors }) =>
            errors.map(({ server, description }) => (
              <PageSectionItem
                key={server ? getServerKey(server) : getServiceKey(service)}
                name={(server ?? service).name}
              >
                {description}
              </PageSectionItem>
            )),
          )}
        </PageSection>
      )}
    </Page>
  );
}
