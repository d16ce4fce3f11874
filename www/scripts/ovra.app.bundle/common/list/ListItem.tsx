import type { MouseEvent, ReactNode } from 'react';
import { classNames } from '../../libs/classNames';
import textStyles from '../texts.module.css';
import styles from './ListItem.module.css';

export type ListItemProps = {
  /** The first one is the name, which is the row's button. */
  lines: readonly ReactNode[];
  left?: ReactNode;
  right?: ReactNode;
  selected?: boolean;
  /** Greys the row, which ignores taps. */
  disabled?: boolean;
  /** Looks like `disabled`, but taps are reported. */
  dimmed?: boolean;
  onTap?: (event: MouseEvent) => void;
  className?: string;
};

/** The usual row: some lines of text, and what stands before and after them. */
export const ListItem = ({
  lines: [name, ...others],
  left,
  right,
  selected = false,
  disabled = false,
  dimmed = false,
  onTap,
  className,
}: ListItemProps) => (
  <div
    className={classNames(styles.item, className)}
    data-selected={selected || undefined}
    data-dimmed={disabled || dimmed || undefined}
  >
    {left}
    <div className={styles.lines}>
      {onTap ? (
        <button
          type="button"
          className={classNames(textStyles.oneLine, styles.name)}
          aria-disabled={disabled || undefined}
          onClick={(event) => !disabled && onTap(event)}
        >
          {name}
        </button>
      ) : (
        <div className={classNames(textStyles.oneLine, styles.name)}>{name}</div>
      )}
      {others.map((line, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a line has nothing but its place.
        <div key={index} className={classNames(textStyles.oneLine, styles.line)}>
          {line}
        </div>
      ))}
    </div>
    {right}
  </div>
);
