import { regionalTag } from '@brinmoor/localization/regionalTag';
import { deviceClock, type Moment } from '@brinmoor/recordings';
import Calendar from 'react-calendar';
import { Icon } from '../../icons/Icon';
import { Icons } from '../../icons/Icons';
import { isDayDisabled, type Limits } from './limits';
import styles from './PickerCalendar.module.css';
import { PickerIcon } from './PickerIcon';

type PickerCalendarProps = Limits & {
  picked: Moment;
  /** Called with a day such as 2026-03-07. */
  onCalendarChange: (day: string) => void;
};

/** The calendar knows each day as a date of this device's clock. */
const nameDay = (date: Date): string => deviceClock.fieldsOf(date).date;

/** Picks a day. A tap on the month leads to the months of the year, and on to the years. */
export const PickerCalendar = ({ picked, onCalendarChange, ...limits }: PickerCalendarProps) => (
  <Calendar
    className={styles.calendar}
    locale={regionalTag(KZ.getLocale()?.tag())}
    value={new Date(`${picked.fields.date}T12:00`)} // no clock skips noon
    onClickDay={(date) => onCalendarChange(nameDay(date))}
    tileDisabled={({ date, view }) => view === 'month' && isDayDisabled(nameDay(date), limits, picked.clock)}
    formatDay={(_locale, date) => String(date.getDate())}
    navigationAriaLive="polite"
    prevLabel={<Icon icon={Icons.arrowLeft} />}
    prevAriaLabel={KZ._('Earlier')}
    prev2Label={<PickerIcon shape="doubleLeft" />}
    prev2AriaLabel={KZ._('Much earlier')}
    nextLabel={<Icon icon={Icons.arrowRight} />}
    nextAriaLabel={KZ._('Later')}
    next2Label={<PickerIcon shape="doubleRight" />}
    next2AriaLabel={KZ._('Much later')}
  />
);
