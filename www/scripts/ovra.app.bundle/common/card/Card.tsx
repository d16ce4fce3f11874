import { type ReactNode, useId } from 'react';
import { classNames } from '../../libs/classNames';
import { type CardButton, CardButtons } from '../buttons/CardButtons';
import textStyles from '../texts.module.css';
import styles from './Card.module.css';

type CardProps = {
  title: string;
  buttons?: readonly CardButton[];
  className?: string;
  children?: ReactNode;
};

/** Something that the application tells the user, and what the user can do about it. */
export function Card({ title, buttons, className, children }: CardProps) {
  const titleId = useId();
  const contentId = useId();
  return (
    <article className={classNames(styles.card, className)} aria-labelledby={titleId}>
      <div className={styles.header}>
        {/* It takes the focus when the card before it goes. Cards of a kind have the same title. */}
        <h2
          id={titleId}
          className={classNames(textStyles.sixLines, styles.title)}
          tabIndex={-1}
          aria-describedby={contentId}
        >
          {title}
        </h2>
      </div>
      <div id={contentId} className={styles.content}>
        {children}
      </div>
      <CardButtons className={styles.buttons} buttons={buttons} />
    </article>
  );
}
