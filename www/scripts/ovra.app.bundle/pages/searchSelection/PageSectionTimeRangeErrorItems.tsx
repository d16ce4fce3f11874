/*
 * Turns the error codes of a time range into lines of text with an icon. They stand in an alert
 * region, so that screen readers announce them when they appear.
 */
import { Icon } from '../../common/icons/Icon';
import { Icons } from '../../common/icons/Icons';
import { PageSectionItem } from '../../common/pageSections/PageSectionItem';
import { type TimeRangeError, TimeRangeErrors } from '../../libs/search/SearchUtils';
import styles from './PageSectionTimeRangeErrorItems.module.css';

/**
 * The Record type requires a text for each code, so a new code won't compile without one. The
 * texts are looked up for translation only when a line is drawn.
 */
const ErrorText: Readonly<Record<TimeRangeError, string>> = {
  [TimeRangeErrors.startExceedsEnd]: KZ.N_('Start Time Exceeds End Time'),
  [TimeRangeErrors.startExceedsCurrent]: KZ.N_('Start Time Exceeds Current Time'),
  [TimeRangeErrors.exceeded]: KZ.N_('Time Range Exceeds Two Days'),
};

/** Says why the chosen start can't be searched. */
export const PageSectionTimeRangeErrorItems = ({ errors }: { errors: readonly TimeRangeError[] }) => (
  <PageSectionItem name={KZ.N_('Errors')} className={styles.errors}>
    <div role="alert">
      {errors.map((errorCode) => (
        <PageSectionTimeRangeErrorItem key={`time-range-error-${errorCode}`} errorCode={errorCode} />
      ))}
    </div>
  </PageSectionItem>
);

/**
 * Draws one line; its key above is the code, so a code may occur only once.
 */
const PageSectionTimeRangeErrorItem = ({ errorCode }: { errorCode: TimeRangeError }) => (
  <p className={styles.error}>
    <Icon icon={Icons.error} className={styles.icon} />
    {KZ._(ErrorText[errorCode])}
  </p>
);
