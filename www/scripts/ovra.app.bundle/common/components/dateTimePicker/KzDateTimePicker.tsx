/*
 * Holds the state of the picker and joins its parts. A tap or key calls a handler, which has a
 * function of `pickerState` work out the next state from the current one and gives it to `apply`.
 * The header and the number pad read the result from the context, while the calendar gets the
 * picked moment as a prop.
 */
import type { Moment } from '@brinmoor/recordings';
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
  getShownEntry,
  type PadKey,
  type PickerState,
  type PickerTab,
  pressKey,
  startPicking,
} from './pickerState';
import type { Period, TimeField } from './timeEntry';

type KzDateTimePickerProps = Limits & {
  /** Where to start, and by which clock. Another one is not followed. */
  start: Moment;
  /** Called with what has been picked so far, after every step. */
  onChange: (picked: Moment) => void;
  /** Called when somebody at a keyboard has finished. */
  onConfirm: () => void;
};

/** A calendar, a number pad, and above them the date and time that they make. */
export function KzDateTimePicker({ start, onChange, onConfirm, ...limits }: KzDateTimePickerProps) {
  const [state, setState] = useState(() => startPicking(start));
  // Moments are compared by identity, so a step that keeps the same `picked` object, such as a
  // mere change of tab, isn't reported. A step that builds an equal but new Moment would be.
  const apply = (next: PickerState) => {
    setState(next);
    if (next.picked !== state.picked) onChange(next.picked);
  };

  const onTabChanged = (tab: PickerTab) => apply(chooseTab(state, tab));
  const onEditDateTap = () => apply(editDate(state));
  const onEditTimeTap = (field: TimeField) => apply(editTime(state, field));
  const onEditPeriodTap = (period: Period) => apply(editPeriod(state, period));
  const onKeyPressed = (key: PadKey) => apply(pressKey(state, key));
  const onCalendarChange = (day: string) => apply(chooseDay(state, day));

  // Only the panel of the selected tab is mounted. The pad's hook for the keyboard goes with it,
  // so digits are not typed into the time while the calendar is shown.
  const isDate = state.selectedTab === 'date';
  return (
    <DateTimeContext value={{ picked: state.picked, editState: getShownEntry(state) }}>
      <div className={styles.picker}>
        <KzDateTimeHeader {...{ onEditDateTap, onEditTimeTap, onEditPeriodTap }} />
        <PickerTabs selectedTab={state.selectedTab} onTabChanged={onTabChanged} />
        <div
          className={styles.panel}
          role="tabpanel"
          onKeyDown={focusNeighbour}
          aria-label={isDate ? KZ._('Date') : KZ._('Time')}
        >
          {isDate ? (
            <PickerCalendar {...limits} picked={state.picked} onCalendarChange={onCalendarChange} />
          ) : (
            <KzNumpad onNumberKey={onKeyPressed} onConfirm={onConfirm} />
          )}
        </div>
      </div>
    </DateTimeContext>
  );
}
