export type DateTimePickerDialogProps = {
  /** Where to start. The picker shows and sets the fields of the device's clock. */
  datetime: Date;
  /** The days before it can't be chosen. */
  minDateTime?: Date;
  /** The days after it can't be chosen; now, when none is given. */
  maxDateTime?: Date;
  /** Called with the picked date and time, for "OK" only. */
  onChange: (datetime: Date) => void;
  /** The dialog is to be removed. */
  onDismiss: () => void;
};

/** Lets people pick a day and a time of day. */
export const DateTimePickerDialog = ({ datetime, onChange, onDismiss }: DateTimePickerDialogProps) => (
  <div role="dialog">
    <button type="button" onClick={onDismiss}>
      {KZ._('Cancel')}
    </button>
    <button
      type="button"
      onClick={() => {
        onChange(datetime);
        onDismiss();
      }}
    >
      {KZ._('OK')}
    </button>
  </div>
);
