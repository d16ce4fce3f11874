import SystemAlertsActions from '../../actions/SystemAlertsActions';
import type { ConfigAlert } from '../../libs/SystemAlerts';
import { leadToServers } from '../../utils/leadToServers';
import styles from './ConfigAlertCard.module.css';
import type { AlertTexts } from './describeAlert';
import { SystemAlertsCard } from './SystemAlertsCard';

/** Tells what has failed with a web service and its recorders. */
export function ConfigAlertCard({ alert, texts }: { alert: ConfigAlert; texts: AlertTexts }) {
  const [name, ...errors] = texts.lines;
  return (
    <SystemAlertsCard
      texts={texts}
      buttons={[{ text: KZ._('Configure'), action: leadToServers }]}
      onDismiss={() => SystemAlertsActions.dismissConfigAlert(alert)}
    >
      <p>{name}</p>
      <ul className={styles.errors}>
        {errors.map((error, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: recorders of one name have errors that read alike
          <li key={index}>{error}</li>
        ))}
      </ul>
    </SystemAlertsCard>
  );
}
