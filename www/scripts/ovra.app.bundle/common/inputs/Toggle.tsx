import type { AriaAttributes } from 'react';
import { classNames } from '../../libs/classNames';
import { Button } from '../buttons/Button';
import { HammerTapWrapper } from '../gestures/HammerTapWrapper';
import styles from './Toggle.module.css';

type ToggleProps = AriaAttributes & {
  checked?: boolean;
  disabled?: boolean;
  /** Asks the owner to flip the flag. */
  onToggle?: () => void;
  /** The name that a screen reader says. */
  label?: string;
  className?: string;
};

/** An on/off switch, for a tap or for a swipe in the direction in which the knob can go. Its owner holds the flag. */
export function Toggle({ checked = false, disabled = false, onToggle, className, ...others }: ToggleProps) {
  const flip = disabled ? undefined : onToggle;
  return (
    <HammerTapWrapper
      onSwipeLeft={() => checked && flip?.()}
      onSwipeRight={() => !checked && flip?.()}
      swipeVelocity={0.1}
    >
      <Button
        {...others}
        role="switch"
        aria-checked={checked}
        disabled={disabled}
        disableAction
        shape="circle"
        onTap={onToggle}
        className={classNames(styles.toggle, className)}
      >
        <span className={styles.track} />
        <span className={styles.knob} />
      </Button>
    </HammerTapWrapper>
  );
}
