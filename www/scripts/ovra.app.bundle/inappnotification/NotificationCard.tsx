import { Card } from '../common/card/Card';
import textStyles from '../common/texts.module.css';
import { classNames } from '../libs/classNames';
import type { InAppNotification, InAppNotificationButton } from '../types/InAppNotification';
import styles from './NotificationCard.module.css';

type NotificationCardProps = { notification: InAppNotification; onDismiss: () => void };

/** What has arrived, and what the user can do about it. */
export function NotificationCard({ notification, onDismiss }: NotificationCardProps) {
  const { header, content, buttons = [] } = notification;
  const tap = ({ onTap, closeOnTap }: InAppNotificationButton) => {
    if (closeOnTap) onDismiss(); // first, since the tap may lead to another card of the same id
    onTap?.(onDismiss);
  };

  return (
    <Card
      className={styles.card}
      title={header}
      buttons={buttons.map((button) => ({
        text: button.content,
        action: button.disabled ? undefined : () => tap(button),
      }))}
    >
      <p className={classNames(textStyles.sixLines, styles.content)}>{content}</p>
    </Card>
  );
}
