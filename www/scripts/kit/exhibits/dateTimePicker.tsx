/*
 * Opens the date-time picker with different limits and clocks. Each sample hands a starting moment
 * to PickedTime, which keeps the picked one and shows it as the name of its Opener.
 */
import { Clock, Moment } from '@brinmoor/recordings';
import { useState } from 'react';
import {
  DateTimePickerDialog,
  type DateTimePickerDialogProps,
} from '../../ovra.app.bundle/common/components/dateTimePicker/DateTimePickerDialog';
import { dateTimeZoneText } from '../../ovra.app.bundle/libs/UiUtils';
import type { Exhibit } from '../Exhibit';
import { Opener } from '../Opener';
import { Sample } from '../Sample';
import { Samples } from '../Samples';

type PickedTimeProps = Omit<DateTimePickerDialogProps, 'onChange' | 'onDismiss'>;

/**
 * The starting moment seeds the state and is not read again; the limits go on to the dialog
 * unchanged.
 */
function PickedTime({ moment: start, ...limits }: PickedTimeProps) {
  const [moment, setMoment] = useState(start);
  return (
    <Opener name={dateTimeZoneText(moment.instant, moment.clock)}>
      {(close) => <DateTimePickerDialog {...limits} moment={moment} onChange={setMoment} onDismiss={close} />}
    </Opener>
  );
}

/**
 * Taken once when the module loads, so all samples count from the same instant.
 */
const now = new Date();
/**
 * Date carries days over month ends: on 3 March of a common year, daysAgo(7) asks for day -4 and
 * gets 24 February. A negative count looks ahead, so daysAgo(-40) is 40 days from now.
 */
const daysAgo = (days: number) =>
  new Date(now.getFullYear(), now.getMonth(), now.getDate() - days, 15, 7, 42);

const Show = () => (
  <Samples title="Date-time picker">
    <Sample name="Without limits: up to today">
      <PickedTime moment={new Moment(daysAgo(1))} />
    </Sample>
    <Sample name="From a week ago until now">
      <PickedTime moment={new Moment(daysAgo(2))} minDateTime={daysAgo(7)} maxDateTime={now} />
    </Sample>
    <Sample name="Opened with a time before the earliest">
      <PickedTime moment={new Moment(daysAgo(9))} minDateTime={daysAgo(7)} maxDateTime={now} />
    </Sample>
    <Sample name="With days to come">
      <PickedTime moment={new Moment(now)} maxDateTime={daysAgo(-40)} />
    </Sample>
    <Sample name="By the clock of a recorder">
      <PickedTime moment={new Moment(daysAgo(1), new Clock(5.75))} maxDateTime={now} />
    </Sample>
  </Samples>
);

export default { title: 'Date-time picker', Show } satisfies Exhibit;
