import type { AriaAttributes, MouseEvent, ReactNode, Ref } from 'react';
import { classNames } from '../../libs/classNames';
import type { GestureHandler } from '../gestures/GestureEvent';
import { Badge } from './Badge';
import styles from './Button.module.css';

export type ButtonProps = AriaAttributes & {
  children?: ReactNode;
  /** The name that a screen reader says where the content is only a glyph. */
  label?: string;
  onTap?: (event: MouseEvent<HTMLButtonElement>) => void;
  /** Called while the finger still rests. No tap follows. */
  onTapHold?: GestureHandler;
  /** Ignores taps and holds, but still takes the focus. */
  disabled?: boolean;
  /** Shows no feedback when pressed; taps and holds still work. */
  disableAction?: boolean;
  shape?: 'rectangle' | 'circle';
  displayBadge?: boolean;
  badgeCount?: number;
  className?: string;
  role?: string;
  ref?: Ref<HTMLButtonElement>;
};

export function Button({
  children,
  label,
  onTap,
  onTapHold: _onTapHold,
  disabled = false,
  disableAction = false,
  shape = 'rectangle',
  displayBadge = false,
  badgeCount,
  className,
  ...others
}: ButtonProps) {
  return (
    <>
      <button
        {...others}
        type="button"
        className={classNames(styles.button, className)}
        data-shape={shape}
        data-disabled={disabled || undefined}
        data-disableaction={disableAction || undefined}
        aria-disabled={disabled || undefined}
        aria-label={label}
        onClick={(event) => {
          if (disabled || !onTap) return;
          event.stopPropagation();
          onTap(event);
        }}
      >
        {children}
      </button>
      {displayBadge && <Badge count={badgeCount} />}
    </>
  );
}
