/*
 * Draws the picked date, the hours and minutes, and the two halves of the day, and passes each tap
 * to the picker through a callback. It keeps no state: what it shows comes from the context, so it
 * can only be drawn inside the picker. The date is written by the clock of the picked moment,
 * which may be a recorder's and not the device's.
 */
import { dateText } from '../../../libs/UiUtils';
import { Button } from '../../buttons/Button';
import { useDateTime } from './KzDateTimeContext';
import styles from './KzDateTimeHeader.module.css';
import type { Period, TimeField } from './timeEntry';

type KzDateTimeHeaderProps = {
  onEditDateTap: () => void;
  onEditTimeTap: (field: TimeField) => void;
  onEditPeriodTap: (period: Period) => void;
};

/** Shows what has been picked, and leads to the part that is to be changed. */
export function KzDateTimeHeader({ onEditDateTap, onEditTimeTap, onEditPeriodTap }: KzDateTimeHeaderProps) {
  const { picked, editState } = useDateTime();
  // The values are shown as they stand in the entry, "03" at the start and a lone "5" while
  // minutes are being typed. Once `editingType` is "done", neither field is marked as pressed.
  const { editingType, hoursValue, minutesValue, periodValue } = editState;
  return (
    <div className={styles.header}>
      <Button className={styles.date} onTap={onEditDateTap} aria-live="polite">
        {dateText(picked.instant, picked.clock)}
      </Button>
      <div className={styles.time}>
        <div className={styles.clock}>
          <Button
            className={styles.field}
            label={`${KZ._('Hours')}: ${hoursValue}`}
            aria-pressed={editingType === 'hours'}
            onTap={() => onEditTimeTap('hours')}
          >
            {hoursValue}
          </Button>
          <span>:</span>
          <Button
            className={styles.field}
            label={`${KZ._('Minutes')}: ${minutesValue}`}
            aria-pressed={editingType === 'minutes'}
            onTap={() => onEditTimeTap('minutes')}
          >
            {minutesValue}
          </Button>
        </div>
        <div className={styles.periods}>
          {(['AM', 'PM'] as const).map((period) => (
            <Button
              key={period}
              className={styles.period}
              aria-pressed={period === periodValue}
              onTap={() => onEditPeriodTap(period)}
            >
              {period}
            </Button>
          ))}
        </div>
      </div>
    </div>
  );
}
