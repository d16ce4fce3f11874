import type { AriaAttributes, MouseEvent, ReactNode, Ref } from 'react';
import { classNames } from '../../libs/classNames';
import { showPress } from '../buttons/showPress';
import textStyles from '../texts.module.css';
import styles from './Row.module.css';

type RowProps = AriaAttributes & {
  children?: ReactNode;
  /** Whether the row is a button: of itself when it is given something to do. */
  isButton?: boolean;
  onClick?: (event: MouseEvent) => void;
  disabled?: boolean;
  /** Whether the row lights up under a mouse. */
  showHover?: boolean;
  role?: string;
  className?: string;
  ref?: Ref<HTMLButtonElement>;
};

/** One line of a list that floats above the page: of a dialog, or of a menu. */
export function Row({
  children,
  onClick,
  isButton = onClick !== undefined,
  disabled = false,
  showHover = true,
  className,
  ...others
}: RowProps) {
  const classes = classNames(textStyles.oneLine, styles.row, className);
  if (!isButton) {
    return (
      <div className={classes} data-disabled={disabled || undefined}>
        {children}
      </div>
    );
  }
  return (
    <button
      {...others}
      type="button"
      className={classes}
      data-disabled={disabled || undefined}
      data-no-hover={!showHover || undefined}
      aria-disabled={disabled || undefined}
      onPointerDown={disabled ? undefined : showPress}
      onClick={(event) => !disabled && onClick?.(event)}
    >
      {children}
    </button>
  );
}
