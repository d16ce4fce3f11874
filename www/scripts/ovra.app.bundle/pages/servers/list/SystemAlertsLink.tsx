import ApplicationActions from '../../../actions/ApplicationActions';
import { Button } from '../../../common/buttons/Button';
import { markAbove } from '../../../libs/markAbove';
import { PageTypes } from '../../../libs/PageTypes';
import { useStores } from '../../../libs/useStores';
import SystemAlertsStore from '../../../stores/SystemAlertsStore';
import styles from './SystemAlertsLink.module.css';

const keepWhole = markAbove('data-has-link', (link) => link.parentElement?.parentElement);

/** Leads to what has gone wrong with a recorder that is connected, unless the user has dismissed that. */
export function SystemAlertsLink() {
  const hasErrors = useStores(() => SystemAlertsStore.getConfigAlerts().length > 0);
  return (
    hasErrors && (
      <Button
        ref={keepWhole}
        className={styles.link}
        disableAction
        onTap={() => ApplicationActions.changePage(PageTypes.systemAlerts)}
      >
        {KZ._('More Info')}
      </Button>
    )
  );
}
