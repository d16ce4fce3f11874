import Calendar from 'react-calendar';
import { Icon } from '../../icons/Icon';
import { Icons } from '../../icons/Icons';
import { calendarLocale } from './calendarLocale';
import { isDayDisabled, type Limits } from './limits';
import styles from './PickerCalendar.module.css';
import { PickerIcon } from './PickerIcon';

type PickerCalendarProps = Limits & { value: Date; onCalendarChange: (day: Date) => void };

/** Picks a day. A tap on the month leads to the months of the year, and on to the years. */
export const PickerCalendar = ({ value, onCalendarChange, ...limits }: PickerCalendarProps) => (
  <Calendar
    className={styles.calendar}
    locale={calendarLocale(KZ.getLocale()?.tag())}
    value={value}
    onClickDay={onCalendarChange}
    tileDisabled={({ date, view }) => view === 'month' && isDayDisabled(date, limits)}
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
