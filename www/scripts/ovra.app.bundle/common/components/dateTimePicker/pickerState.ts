import { Moment } from '@brinmoor/recordings';
import { twoDigits } from '../../../libs/clock';
import {
  type EditState,
  fill,
  handleDeleteKey,
  handleNavKey,
  handleNumKey,
  type Period,
  readTime,
  startEntry,
  type TimeField,
} from './timeEntry';

const MINUTE = 60_000;

export type PickerTab = 'date' | 'time';

/** A digit, delete, forward, or the key that ends the entry. */
export type PadKey = number | 'X' | 'nav' | 'done';

export type PickerState = {
  /** What the picker was opened with. */
  start: Moment;
  /** What has been picked so far: a new one each time that there is something to report. */
  picked: Moment;
  selectedTab: PickerTab;
  editState: EditState;
};

export const startPicking = (start: Moment): PickerState => ({
  start,
  picked: start,
  selectedTab: 'date',
  editState: startEntry(start),
});

export const chooseTab = (state: PickerState, selectedTab: PickerTab): PickerState =>
  updateSearchTime({
    ...state,
    selectedTab,
    editState: fill(state.editState, state.start, selectedTab === 'time' ? 'hours' : undefined),
  });

export const editDate = (state: PickerState): PickerState =>
  state.selectedTab === 'date' ? state : chooseTab(state, 'date');

export function editTime(state: PickerState, field: TimeField): PickerState {
  const isFilling = state.selectedTab === 'time' && state.editState.editingType === field;
  if (isFilling) return state; // keeps the digit that waits for a second one
  return { ...state, selectedTab: 'time', editState: fill(state.editState, state.start, field) };
}

export const editPeriod = (state: PickerState, periodValue: Period): PickerState =>
  updateSearchTime({ ...state, editState: { ...state.editState, periodValue } });

export function pressKey(state: PickerState, key: PadKey): PickerState {
  if (key === 'done') return { ...state, selectedTab: 'date' };
  return updateSearchTime({ ...state, editState: typeText(state, key) });
}

function typeText({ editState, start }: PickerState, key: Exclude<PadKey, 'done'>): EditState {
  if (key === 'X') return handleDeleteKey(editState, start);
  if (key === 'nav') return handleNavKey(editState, start);
  return handleNumKey(editState, key);
}

/** @param day such as 2026-03-07 */
export const chooseDay = (state: PickerState, day: string): PickerState => updateSearchTime(state, day);

/** The chosen day at the time that was typed. */
function updateSearchTime(state: PickerState, day = state.picked.fields.date): PickerState {
  const { start, picked } = state;
  const time = timeOf(state);
  const { clock, fields } = picked;
  if (fields.date === day && fields.time.startsWith(time)) {
    // Read anew, a time that comes twice on this day would always be the first of the two.
    const minute = Math.floor(picked.instant.getTime() / MINUTE) * MINUTE;
    return { ...state, picked: new Moment(new Date(minute), clock, true) };
  }
  return { ...state, picked: Moment.pick({ date: day, time }, clock) ?? start }; // an hour that is skipped becomes the next one
}

/** What the header shows: what is being typed, unless the clocks skip that time on the chosen day. */
export function getShownEntry(state: PickerState): EditState {
  const { picked, editState } = state;
  const isTyping = editState.inputValue !== undefined;
  const isShown = picked.fields.time.startsWith(timeOf(state));
  return isTyping || isShown ? editState : { ...editState, ...startEntry(picked) };
}

/** Such as 21:05. */
function timeOf({ editState, start }: PickerState): string {
  const { hours, minutes } = readTime(editState, start);
  return `${twoDigits(hours)}:${twoDigits(minutes)}`;
}
