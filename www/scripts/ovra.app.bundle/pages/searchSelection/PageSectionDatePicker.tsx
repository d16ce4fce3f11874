/*
 * Shows the start of a search with its time zone and errors, and lets the user change it. The
 * start belongs to the caller: a new time or clock goes out through the callbacks and comes back
 * as a prop. The only state kept here is whether the picker is open.
 */
import type { Clock, Moment } from '@brinmoor/recordings';
import { useState } from 'react';
import { DateTimePickerDialog } from '../../common/components/dateTimePicker/DateTimePickerDialog';
import { PageSection } from '../../common/pageSections/PageSection';
import { PageSectionEditableItem } from '../../common/pageSections/PageSectionEditableItem';
import { getTimeRangeErrors, MIN_SEARCH_DATE } from '../../libs/search/SearchUtils';
import { dateTimeText } from '../../libs/UiUtils';
import { EditIcon } from './EditIcon';
import styles from './PageSectionDatePicker.module.css';
import { PageSectionTimeRangeErrorItems } from './PageSectionTimeRangeErrorItems';
import { PageSectionTimezoneItem } from './PageSectionTimezoneItem';

type PageSectionDatePickerProps = {
  /** Whether there is a row for the time zone. */
  displayTimezone?: boolean;
  start: Moment;
  /** No later start has anything to find. */
  latest: Date;
  /** That of the recorder, where it differs from the device's. */
  foreignClock?: Clock;
  /**
   * Gets the moment that the picker yields, which has both an instant and a clock.
   */
  onStartChange: (start: Moment) => void;
  /**
   * Gets the clock alone, and it is for the caller to combine it with the start.
   */
  onClockChange: (clock: Clock) => void;
};

/** The time from which on is searched. */
export function PageSectionDatePicker({
  displayTimezone = true,
  start,
  latest,
  foreignClock,
  onStartChange,
  onClockChange,
}: PageSectionDatePickerProps) {
  const [isPicking, setIsPicking] = useState(false);
  // Worked out anew on each drawing, so an error comes or goes as the start or the latest time
  // changes. The same list marks the row as invalid and fills the error rows.
  const errors = getTimeRangeErrors(start.instant, latest);
  // Written by the clock of the start, so the same instant reads differently once the clock is
  // changed.
  const text = dateTimeText(start.instant, false, start.clock);
  return (
    <PageSection header={KZ.N_('Date')}>
      <PageSectionEditableItem
        name={KZ.N_('Start')}
        value={text}
        control={<EditIcon />}
        className={errors.length > 0 ? styles.invalid : undefined}
        onTap={() => setIsPicking(true)}
      >
        {text}
      </PageSectionEditableItem>
      {displayTimezone && (
        <PageSectionTimezoneItem start={start} foreignClock={foreignClock} onChange={onClockChange} />
      )}
      {errors.length > 0 && <PageSectionTimeRangeErrorItems errors={errors} />}
      {isPicking && (
        <DateTimePickerDialog
          moment={start}
          minDateTime={MIN_SEARCH_DATE}
          maxDateTime={latest}
          onChange={onStartChange}
          onDismiss={() => setIsPicking(false)}
        />
      )}
    </PageSection>
  );
}
