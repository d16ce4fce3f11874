import { TextButton } from '../common/buttons/TextButton';
import textStyles from '../common/texts.module.css';
import { classNames } from '../libs/classNames';
import type { InAppNotification, InAppNotificationButton } from '../types/InAppNotification';
import styles from './NotificationCard.module.css';

type NotificationCardProps = { notification: InAppNotification; onDismiss: () => void };

/** What has arrived, and what the user can do about it. */
export function NotificationCard({ notification, onDismiss }: NotificationCardProps) {
  const { header, content, buttons = [] } = notification;
  const tap = ({ onTap, closeOnTap }: InAppNotificationButton) => {
    onTap?.(onDismiss);
    if (closeOnTap) onDismiss();
  };

  return (
    <article className={styles.card}>
      <div className={styles.header}>
        <h2 className={classNames(textStyles.oneLine, styles.title)}>{header}</h2>
      </div>
      <p className={classNames(textStyles.sixLines, styles.content)}>{content}</p>
      {buttons.length > 0 && (
        <div className={styles.buttons}>
          {buttons.map((button, index) => (
            <TextButton
              // biome-ignore lint/suspicious/noArrayIndexKey: the buttons of a card never change, and may read alike
              key={index}
              className={styles.button}
              disabled={button.disabled}
              onTap={() => tap(button)}
            >
              {button.content}
            </TextButton>
          ))}
        </div>
      )}
    </article>
  );
}
