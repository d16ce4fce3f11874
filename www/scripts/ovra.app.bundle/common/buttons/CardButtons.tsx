import { classNames } from '../../libs/classNames';
import styles from './CardButtons.module.css';
import { TextButton } from './TextButton';

/** One without an action is disabled. */
export type CardButton = { text: string; action?: () => void };

type CardButtonsProps = { buttons?: readonly CardButton[]; className?: string };

/** The row of buttons at the foot of a card. */
export function CardButtons({ buttons = [], className }: CardButtonsProps) {
  if (buttons.length === 0) return null;
  return (
    <div className={classNames(styles.cardButtons, className)}>
      {buttons.map(({ text, action }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the buttons of a card keep their places, and may read alike
        <TextButton key={index} disabled={!action} onTap={() => action?.()}>
          {text}
        </TextButton>
      ))}
    </div>
  );
}
