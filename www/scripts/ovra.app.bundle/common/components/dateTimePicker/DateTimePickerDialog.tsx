import { Moment } from '@brinmoor/recordings';
import { useState } from 'react';
import { TextButton } from '../../buttons/TextButton';
import { Dialog } from '../Dialog';
import styles from './DateTimePickerDialog.module.css';
import { KzDateTimePicker } from './KzDateTimePicker';
import { limitText } from './limits';

export type DateTimePickerDialogProps = {
  /** Where to start, and by which clock. */
  moment: Moment;
  /** Nothing earlier can be picked. */
  minDateTime?: Date;
  /** Nothing later can be picked. Without it the days to come can't be chosen. */
  maxDateTime?: Date;
  /** Called with what was picked by that clock, for "OK" only. */
  onChange: (picked: Moment) => void;
  /** The dialog is to be removed. */
  onDismiss: () => void;
};

/** Lets people pick a day and a time of day. */
export function DateTimePickerDialog({
  moment: { instant, clock },
  minDateTime,
  maxDateTime,
  onChange,
  onDismiss,
}: DateTimePickerDialogProps) {
  const [start] = useState(() => new Moment(instant, clock, true));
  const [picked, setPicked] = useState(start);
  const limits = { minDateTime, maxDateTime };
  const refusal = limitText(picked, limits);

  const onConfirm = () => {
    if (refusal !== undefined) return;
    onChange(picked);
    onDismiss();
  };
  const drawButtons = () => (
    <>
      <p className={styles.refusal} role="status">
        {refusal}
      </p>
      <TextButton onTap={onDismiss}>{KZ._('Cancel')}</TextButton>
      <TextButton disabled={refusal !== undefined} onTap={onConfirm}>
        {KZ._('OK')}
      </TextButton>
    </>
  );

  return (
    <Dialog className={styles.dialog} buttons={drawButtons} onRequestClose={onDismiss}>
      <KzDateTimePicker {...limits} start={start} onChange={setPicked} onConfirm={onConfirm} />
    </Dialog>
  );
}
