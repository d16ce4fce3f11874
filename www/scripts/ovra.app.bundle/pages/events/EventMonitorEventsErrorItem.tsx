import { Card } from '../../common/card/Card';
import styles from './EventMonitorEventsErrorItem.module.css';

/** Stands in place of the events when there is none to show. */
export const EventMonitorEventsErrorItem = () => (
  <Card className={styles.card} title={KZ._('No Available Events')}>
    {KZ._('There are no events available for the current selection.')}
  </Card>
);
