import { useState } from 'react';
import {
  DateTimePickerDialog,
  type DateTimePickerDialogProps,
} from '../../ovra.app.bundle/common/components/dateTimePicker/DateTimePickerDialog';
import { dateTimeText } from '../../ovra.app.bundle/libs/UiUtils';
import type { Exhibit } from '../Exhibit';
import { Opener } from '../Opener';
import { Sample } from '../Sample';
import { Samples } from '../Samples';

type PickedTimeProps = Omit<DateTimePickerDialogProps, 'onChange' | 'onDismiss'>;

function PickedTime({ datetime: start, ...limits }: PickedTimeProps) {
  const [datetime, setDatetime] = useState(start);
  return (
    <Opener name={dateTimeText(datetime)}>
      {(close) => (
        <DateTimePickerDialog {...limits} datetime={datetime} onChange={setDatetime} onDismiss={close} />
      )}
    </Opener>
  );
}

const now = new Date();
const daysAgo = (days: number) =>
  new Date(now.getFullYear(), now.getMonth(), now.getDate() - days, 15, 7, 42);

const Show = () => (
  <Samples title="Date-time picker">
    <Sample name="Without limits: up to today">
      <PickedTime datetime={daysAgo(1)} />
    </Sample>
    <Sample name="From a week ago until now">
      <PickedTime datetime={daysAgo(2)} minDateTime={daysAgo(7)} maxDateTime={now} />
    </Sample>
    <Sample name="Opened with a time before the earliest">
      <PickedTime datetime={daysAgo(9)} minDateTime={daysAgo(7)} maxDateTime={now} />
    </Sample>
    <Sample name="With days to come">
      <PickedTime datetime={now} maxDateTime={daysAgo(-40)} />
    </Sample>
  </Samples>
);

export default { title: 'Date-time picker', Show } satisfies Exhibit;
