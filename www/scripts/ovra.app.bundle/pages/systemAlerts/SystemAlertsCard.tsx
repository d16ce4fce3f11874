import { type ReactNode, useRef } from 'react';
import { flushSync } from 'react-dom';
import type { CardButton } from '../../common/buttons/CardButtons';
import { Card } from '../../common/card/Card';
import { SwipeHorizontal } from '../../common/card/SwipeHorizontal';
import textStyles from '../../common/texts.module.css';
import { classNames } from '../../libs/classNames';
import type { AlertTexts } from './describeAlert';
import styles from './SystemAlertsCard.module.css';

type SystemAlertsCardProps = {
  texts: AlertTexts;
  /** What else the user can do than dismiss the alert. */
  buttons: readonly CardButton[];
  /** Called by the button as well as by a swipe. */
  onDismiss: () => void;
  className?: string;
  /** In place of the lines. */
  children?: ReactNode;
};

/** The frame of every alert. */
export function SystemAlertsCard({ texts, buttons, onDismiss, className, children }: SystemAlertsCardProps) {
  const place = useRef<HTMLLIElement>(null);
  const { title, subtitle, lines } = texts;
  const dismiss = () => dismissFrom(place.current, onDismiss);
  return (
    <li ref={place}>
      <SwipeHorizontal className={styles.track} onThreshold={dismiss}>
        <Card
          className={classNames(styles.card, className)}
          title={title}
          buttons={[{ text: KZ._('Dismiss'), action: dismiss }, ...buttons]}
        >
          {subtitle && <p className={classNames(textStyles.oneLine, styles.subtitle)}>{subtitle}</p>}
          {children ?? lines.map((line) => <p key={line}>{line}</p>)}
        </Card>
      </SwipeHorizontal>
    </li>
  );
}

/**
 * Leads the focus to the card that takes the place of the one that goes, or else to the last one. While a card slides
 * out, the user may have gone on to something else, which then keeps the focus.
 */
function dismissFrom(place: HTMLLIElement | null, onDismiss: () => void): void {
  const focused = document.activeElement;
  const isFree = focused === document.body || place?.contains(focused);
  const list = place?.parentElement;
  const index = Array.from<Element | null>(list?.children ?? []).indexOf(place);
  flushSync(onDismiss);
  if (!isFree) return;
  const titles = list?.querySelectorAll('h2') ?? [];
  (titles[index] ?? titles[titles.length - 1])?.focus();
}
