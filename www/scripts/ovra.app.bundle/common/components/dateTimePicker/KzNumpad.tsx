/*
 * Turns taps and keyboard input into pad keys: digits, "X" to delete, "nav" to go on and "done" to
 * finish. The pad stores nothing itself; the picker applies each key, and the context tells
 * whether the time is complete.
 */
import { Button } from '../../buttons/Button';
import { Icon } from '../../icons/Icon';
import { Icons } from '../../icons/Icons';
import { useDateTime } from './KzDateTimeContext';
import styles from './KzNumpad.module.css';
import { PickerIcon } from './PickerIcon';
import type { PadKey } from './pickerState';
import { useNumberKeys } from './useNumberKeys';

type KzNumpadProps = {
  onNumberKey: (key: PadKey) => void;
  /** Called for Enter on a keyboard, once the time is complete. */
  onConfirm: () => void;
};

/** Types hours and minutes. */
export function KzNumpad({ onNumberKey, onConfirm }: KzNumpadProps) {
  const isDone = useDateTime().editState.editingType === 'done';
  // Enter on a keyboard and the last button part ways once the time is complete: Enter confirms
  // the whole dialog, while the button sends "done", which leads back to the calendar.
  useNumberKeys(onNumberKey, () => (isDone ? onConfirm() : onNumberKey('nav')));

  const digit = (number: number) => (
    <Button key={number} className={styles.key} onTap={() => onNumberKey(number)}>
      {number}
    </Button>
  );
  return (
    <div className={styles.pad}>
      {[1, 2, 3, 4, 5, 6, 7, 8, 9].map(digit)}
      <Button className={styles.key} label={KZ._('Delete')} onTap={() => onNumberKey('X')}>
        <PickerIcon shape="backspace" />
      </Button>
      {digit(0)}
      <Button
        className={styles.key}
        label={isDone ? KZ._('Done') : KZ._('Next')}
        onTap={() => onNumberKey(isDone ? 'done' : 'nav')}
      >
        <Icon icon={isDone ? Icons.checkmark : Icons.arrowRight} />
      </Button>
    </div>
  );
}
KzNumpad.displayName = 'KzNumPad';
