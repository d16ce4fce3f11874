import { useState } from 'react';
import { focusNeighbour } from './focusNeighbour';
import { DateTimeContext } from './KzDateTimeContext';
import { KzDateTimeHeader } from './KzDateTimeHeader';
import styles from './KzDateTimePicker.module.css';
import { KzNumpad } from './KzNumpad';
import type { Limits } from './limits';
import { PickerCalendar } from './PickerCalendar';
import { PickerTabs } from './PickerTabs';
import {
  chooseDay,
  chooseTab,
  editDate,
  editPeriod,
  editTime,
  type PickerState,
  pressKey,
  startPicking,
} from './pickerState';

type KzDateTimePickerProps = Limits & {
  /** Where to start. Another one is not followed. */
  datetime: Date;
  /** Called with what has been picked so far, after every step. */
  onChange: (datetime: Date) => void;
};

/** A calendar, a number pad, and above them the date and time that they make. */
export function KzDateTimePicker({ datetime, onChange, ...limits }: KzDateTimePickerProps) {
  const [state, setState] = useState(() => startPicking(datetime));
  const apply = (next: PickerState) => {
    setState(next);
    if (next.datetime !== state.datetime) onChange(next.datetime);
  };

  return (
    <DateTimeContext value={state}>
      <div className={styles.picker}>
        <KzDateTimeHeader
          onEditDateTap={() => apply(editDate(state))}
          onEditTimeTap={(field) => apply(editTime(state, field))}
          onEditPeriodTap={(period) => apply(editPeriod(state, period))}
        />
        <PickerTabs selectedTab={state.selectedTab} onTabChanged={(tab) => apply(chooseTab(state, tab))} />
        <div
          className={styles.panel}
          role="tabpanel"
          onKeyDown={focusNeighbour}
          aria-label={state.selectedTab === 'date' ? KZ._('Date') : KZ._('Time')}
        >
          {state.selectedTab === 'date' ? (
            <PickerCalendar
              {...limits}
              value={state.datetime}
              onCalendarChange={(day) => apply(chooseDay(state, day))}
            />
          ) : (
            <KzNumpad onNumberKey={(key) => apply(pressKey(state, key))} />
          )}
        </div>
      </div>
    </DateTimeContext>
  );
}
