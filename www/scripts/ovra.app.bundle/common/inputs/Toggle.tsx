import { classNames } from '../../libs/classNames';
import styles from './Toggle.module.css';

type ToggleProps = {
  checked?: boolean;
  disabled?: boolean;
  /** Asks the owner to flip the flag. */
  onToggle?: () => void;
  /** The name that a screen reader says. */
  label?: string;
  /** The ids of the texts that explain the switch. */
  'aria-describedby'?: string;
  className?: string;
};

/** An on/off switch. Its owner holds the flag. */
export function Toggle({
  checked = false,
  disabled = false,
  onToggle,
  label,
  'aria-describedby': describedBy,
  className,
}: ToggleProps) {
  return (
    <button
      type="button"
      role="switch"
      className={classNames(styles.toggle, className)}
      aria-checked={checked}
      aria-disabled={disabled || undefined}
      aria-label={label}
      aria-describedby={describedBy}
      onClick={disabled ? undefined : onToggle}
    />
  );
}
