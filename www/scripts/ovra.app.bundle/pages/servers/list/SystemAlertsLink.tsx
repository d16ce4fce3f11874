import ApplicationActions from '../../../actions/ApplicationActions';
import { Button } from '../../../common/buttons/Button';
import { PageTypes } from '../../../libs/PageTypes';
import { useStores } from '../../../libs/useStores';
import SystemAlertsStore from '../../../stores/SystemAlertsStore';
import styles from './SystemAlertsLink.module.css';

/** Leads to what has gone wrong with a recorder that is connected, unless the user has dismissed that. */
export function SystemAlertsLink() {
  const hasErrors = useStores(() => SystemAlertsStore.getConfigAlerts().length > 0);
  return (
    hasErrors && (
      <Button
        className={styles.link}
        disableAction
        onTap={() => ApplicationActions.changePage(PageTypes.systemAlerts)}
      >
        {KZ._('More Info')}
      </Button>
    )
  );
}
