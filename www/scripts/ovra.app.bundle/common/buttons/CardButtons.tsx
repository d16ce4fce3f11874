import { classNames } from '../../libs/classNames';
import styles from './CardButtons.module.css';
import { TextButton } from './TextButton';

type CardButtonsProps = {
  /** Each has a text of its own. One without an action is disabled. */
  buttons?: readonly { text: string; action?: () => void }[];
  className?: string;
};

/** The row of buttons at the foot of a card. */
export function CardButtons({ buttons = [], className }: CardButtonsProps) {
  if (buttons.length === 0) return null;
  return (
    <div className={classNames(styles.cardButtons, className)}>
      {buttons.map(({ text, action }) => (
        <TextButton key={text} disabled={!action} onTap={() => action?.()}>
          {text}
        </TextButton>
      ))}
    </div>
  );
}
