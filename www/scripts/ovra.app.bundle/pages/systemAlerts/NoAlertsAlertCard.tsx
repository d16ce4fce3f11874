import { Card } from '../../common/card/Card';
import styles from './SystemAlertsCard.module.css';

/** Stands in place of the alerts when there is none to show. */
export const NoAlertsAlertCard = () => (
  <li>
    <Card className={styles.card} title={KZ._('There are no alerts at this time.')}>
      {KZ._('When an alert is present an indicator will be shown in the application menu.')}
    </Card>
  </li>
);
