import { useState } from 'react';
import { DateTimePickerDialog } from '../../common/components/dateTimePicker/DateTimePickerDialog';
import { PageSection } from '../../common/pageSections/PageSection';
import { PageSectionEditableItem } from '../../common/pageSections/PageSectionEditableItem';
import {
  clientDateToGmtOffsetDate,
  getTimeRangeErrors,
  gmtOffsetDateToClientDate,
  MIN_SEARCH_DATE,
} from '../../libs/search/SearchUtils';
import { dateTimeText } from '../../libs/UiUtils';
import { EditIcon } from './EditIcon';
import styles from './PageSectionDatePicker.module.css';
import { PageSectionTimeRangeErrorItems } from './PageSectionTimeRangeErrorItems';
import { PageSectionTimezoneItem } from './PageSectionTimezoneItem';

type PageSectionDatePickerProps = {
  /** Whether there is a row for the time zone. */
  displayTimezone?: boolean;
  /** In the display frame while the recorder's time counts. */
  start: Date;
  /** That of the recorder in hours, where it differs from the device's. */
  timezoneOffset?: number;
  /** Whether the start is meant in it. */
  timezoneOffsetApplied?: boolean;
  onStartChange: (start: Date) => void;
  onTimezoneChange: (timezoneOffsetApplied: boolean) => void;
};

/** The time from which on is searched. */
export function PageSectionDatePicker({
  displayTimezone = true,
  start,
  timezoneOffset,
  timezoneOffsetApplied = false,
  onStartChange,
  onTimezoneChange,
}: PageSectionDatePickerProps) {
  const [isPicking, setIsPicking] = useState(false);
  const gmtOffset = timezoneOffsetApplied ? timezoneOffset : undefined;
  const now = new Date();
  const errors = getTimeRangeErrors(gmtOffsetDateToClientDate(start, gmtOffset), now);
  const text = dateTimeText(start, false);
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
        <PageSectionTimezoneItem
          start={start}
          timezoneOffset={timezoneOffset}
          timezoneOffsetApplied={timezoneOffsetApplied}
          onChange={onTimezoneChange}
        />
      )}
      {errors.length > 0 && <PageSectionTimeRangeErrorItems errors={errors} />}
      {isPicking && (
        <DateTimePickerDialog
          datetime={start}
          minDateTime={clientDateToGmtOffsetDate(MIN_SEARCH_DATE, gmtOffset)}
          maxDateTime={clientDateToGmtOffsetDate(now, gmtOffset)}
          onChange={onStartChange}
          onDismiss={() => setIsPicking(false)}
        />
      )}
    </PageSection>
  );
}
