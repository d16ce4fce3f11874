import { type ReactNode, useId } from 'react';
import { classNames } from '../../libs/classNames';
import { type Wording, wordsOf } from '../../types/Wording';
import { Button } from '../buttons/Button';
import textStyles from '../texts.module.css';
import styles from './PageSectionItem.module.css';

/** What every row of a page of settings takes. */
export type SectionRowProps = {
  /** Translated or not. */
  name: string;
  /** Takes no taps. Rows that only inform are disabled too. */
  disabled?: boolean;
  className?: string;
};

export type PageSectionItemProps = Omit<SectionRowProps, 'name'> & {
  name: Wording;
  /** Stands under the name: a value, a description or both. */
  children?: ReactNode;
  /** Stands at the end of the row, where no text runs into it. */
  control?: ReactNode;
  /** Marks the row whose page is open beside it. */
  isCurrent?: boolean;
  onTap?: () => void;
};

/**
 * A row on a page of settings. Only its name is a button, whose area covers the row: what happens in a dialog that
 * stands among the children can't reach it.
 */
export function PageSectionItem({
  name,
  children,
  control,
  disabled = false,
  isCurrent = false,
  onTap,
  className,
}: PageSectionItemProps) {
  const contentId = useId();
  const title = <span className={textStyles.threeLines}>{wordsOf(name)}</span>;
  return (
    <div
      className={classNames(styles.item, className)}
      data-disabled={disabled || undefined}
      data-pressable={(onTap && !disabled) || undefined}
      data-current={isCurrent || undefined}
    >
      <div className={styles.texts}>
        {onTap ? (
          <Button
            className={styles.name}
            disabled={disabled}
            disableAction
            onTap={() => onTap()}
            aria-describedby={contentId}
            aria-current={isCurrent ? 'page' : undefined}
          >
            {title}
          </Button>
        ) : (
          <div className={styles.name}>{title}</div>
        )}
        <div id={contentId} className={classNames(textStyles.aligned, styles.content)}>
          {children}
        </div>
      </div>
      {control}
    </div>
  );
}
