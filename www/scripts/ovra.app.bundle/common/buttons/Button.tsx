import { handOf } from '@brinmoor/presses';
import type { AriaAttributes, FocusEventHandler, MouseEvent, ReactNode, Ref } from 'react';
import { classNames } from '../../libs/classNames';
import type { GestureHandler } from '../gestures/GestureEvent';
import { HammerTapWrapper } from '../gestures/HammerTapWrapper';
import { Badge } from './Badge';
import styles from './Button.module.css';
import { showPress } from './showPress';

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
  onFocus?: FocusEventHandler;
  onBlur?: FocusEventHandler;
  ref?: Ref<HTMLButtonElement>;
};

/** Every button of the application. A tap that it does not use goes on to the elements around it. */
export function Button({
  children,
  label,
  onTap,
  onTapHold,
  disabled = false,
  disableAction = false,
  shape = 'rectangle',
  displayBadge = false,
  badgeCount,
  className,
  ...others
}: ButtonProps) {
  const onClick = (event: MouseEvent<HTMLButtonElement>) => {
    if (disabled || !onTap) return;
    event.stopPropagation();
    // Keys and screen readers keep the focus, so that people don't lose their place.
    if (handOf(event.nativeEvent)) event.currentTarget.blur();
    onTap(event);
  };
  const onHold: GestureHandler = (event) => {
    const button = event.target.closest('button');
    if (!button?.matches(':focus-visible')) button?.blur(); // the key for menus keeps it, too
    onTapHold?.(event);
  };

  return (
    <HammerTapWrapper onTapHold={disabled || !onTapHold ? undefined : onHold}>
      <button
        {...others}
        type="button"
        className={classNames(styles.button, className)}
        data-shape={shape}
        data-disabled={disabled || undefined}
        data-disableaction={disableAction || undefined}
        aria-disabled={disabled || undefined}
        aria-label={label}
        onClick={onClick}
        onPointerDown={showPress}
      >
        {children}
      </button>
      {displayBadge && <Badge count={badgeCount} />}
    </HammerTapWrapper>
  );
}
