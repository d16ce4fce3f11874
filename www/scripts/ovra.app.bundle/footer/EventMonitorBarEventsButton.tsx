import { Badge } from '../common/buttons/Badge';
import { TextButton } from '../common/buttons/TextButton';
import type { ReceivedEvent } from '../types/Occurrence';
import styles from './EventMonitorBarButtons.module.css';

type EventMonitorBarEventsButtonProps = {
  receivedEvents?: readonly Pick<ReceivedEvent, 'acknowledged'>[];
  /** Whether the list has something to say without any event. */
  hasNote?: boolean;
  show?: boolean;
  onTap?: () => void;
};

/** Leads to the received events, and counts those that nobody has dealt with. */
export function EventMonitorBarEventsButton({
  receivedEvents = [],
  hasNote = false,
  show = false,
  onTap,
}: EventMonitorBarEventsButtonProps) {
  if (!show) return null;
  const count = receivedEvents.filter(({ acknowledged }) => !acknowledged).length;
  return (
    <TextButton
      disabled={receivedEvents.length === 0 && !hasNote}
      onTap={() => onTap?.()}
      className={styles.events}
    >
      {KZ._('Events')}
      {count > 0 && <Badge count={count} className={styles.badge} />}
    </TextButton>
  );
}
