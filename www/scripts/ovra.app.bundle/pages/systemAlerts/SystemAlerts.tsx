import type { SystemAlert } from '../../libs/SystemAlerts';
import { getServiceKey } from '../../types/StoreUtils';
import { ConfigAlertCard } from './ConfigAlertCard';
import type { AlertTexts } from './describeAlert';
import { NewAppAlertCard } from './NewAppAlertCard';
import { NoAlertsAlertCard } from './NoAlertsAlertCard';
import { OutOfDateWebServiceAlertCard } from './OutOfDateWebServiceAlertCard';
import { SilentPhoneAlertCard } from './SilentPhoneAlertCard';
import styles from './SystemAlerts.module.css';
import { WhatsNewAlertCard } from './WhatsNewAlertCard';

type DescribedAlert = { alert: SystemAlert; texts: AlertTexts };

/** A card for each alert. */
export const SystemAlerts = ({ alerts }: { alerts: readonly DescribedAlert[] }) => (
  <ul className={styles.cards}>
    {alerts.length === 0 && <NoAlertsAlertCard />}
    {alerts.map((described) => (
      <AlertCard key={keyOf(described.alert)} {...described} />
    ))}
  </ul>
);

function AlertCard({ alert, texts }: DescribedAlert) {
  // Switching on the kind also narrows the type, so that the out-of-date and config cards receive
  // the alert shape they ask for.
  switch (alert.kind) {
    case 'newApp':
      return <NewAppAlertCard texts={texts} />;
    case 'silentPhone':
      return <SilentPhoneAlertCard texts={texts} />;
    case 'outOfDate':
      return <OutOfDateWebServiceAlertCard alert={alert} texts={texts} />;
    case 'config':
      return <ConfigAlertCard alert={alert} texts={texts} />;
    case 'whatsNew':
      return <WhatsNewAlertCard texts={texts} />;
  }
}

/**
 * Keys must differ between siblings, and two kinds can occur once per web service. The kind in
 * front keeps both cards of one service apart, as in "outOfDate gate" beside "config gate". A
 * config alert holds the service itself and needs getServiceKey, while an out-of-date alert
 * already holds the key.
 */
function keyOf(alert: SystemAlert): string {
  if (alert.kind === 'config') return `${alert.kind} ${getServiceKey(alert.service)}`;
  return alert.kind === 'outOfDate' ? `${alert.kind} ${alert.service}` : alert.kind;
}
