import ApplicationActions from '../../../actions/ApplicationActions';
import { Button } from '../../../common/buttons/Button';
import { PageTypes } from '../../../libs/PageTypes';
import styles from './SystemAlertsLink.module.css';

/** Leads to what has gone wrong with a recorder that is connected. */
export const SystemAlertsLink = () => (
  <Button
    className={styles.link}
    disableAction
    onTap={() => ApplicationActions.changePage(PageTypes.systemAlerts)}
  >
    {KZ._('More Info')}
  </Button>
);
