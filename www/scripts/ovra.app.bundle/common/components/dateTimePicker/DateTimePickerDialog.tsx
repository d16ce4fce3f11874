import { useState } from 'react';
import { TextButton } from '../../buttons/TextButton';
import { Dialog } from '../Dialog';
import styles from './DateTimePickerDialog.module.css';
import { KzDateTimePicker } from './KzDateTimePicker';
import { limitText } from './limits';

export type DateTimePickerDialogProps = {
  /** Where to start. The picker shows and sets the fields of the device's clock. */
  datetime: Date;
  /** Nothing earlier can be picked. */
  minDateTime?: Date;
  /** Nothing later can be picked. Without it the days to come can't be chosen. */
  maxDateTime?: Date;
  /** Called with the picked date and time, for "OK" only. */
  onChange: (datetime: Date) => void;
  /** The dialog is to be removed. */
  onDismiss: () => void;
};

/** Lets people pick a day and a time of day. */
export function DateTimePickerDialog({
  datetime,
  minDateTime,
  maxDateTime,
  onChange,
  onDismiss,
}: DateTimePickerDialogProps) {
  const [picked, setPicked] = useState(datetime);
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
      <KzDateTimePicker {...limits} datetime={datetime} onChange={setPicked} onConfirm={onConfirm} />
    </Dialog>
  );
}
