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
  start: Date;
  /** What has been picked so far: a new one each time that there is something to report. */
  datetime: Date;
  selectedTab: PickerTab;
  editState: EditState;
};

export const startPicking = (start: Date): PickerState => ({
  start,
  datetime: start,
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

export const chooseDay = (state: PickerState, day: Date): PickerState =>
  updateSearchTime({ ...state, datetime: day });

/** The chosen day at the time that was typed. */
function updateSearchTime(state: PickerState): PickerState {
  const { hours, minutes } = readTime(state.editState, state.start);
  const datetime = new Date(state.datetime);
  if (isAt(datetime, hours, minutes)) {
    // Set anew, a time that comes twice on this day would always be the first of the two.
    datetime.setTime(Math.floor(datetime.getTime() / MINUTE) * MINUTE);
  } else {
    datetime.setHours(hours, minutes, 0, 0); // an hour that the clocks skip on this day becomes the next one
  }
  return { ...state, datetime };
}

/** What the header shows: what is being typed, unless the clocks skip that time on the chosen day. */
export function getShownEntry({ start, datetime, editState }: PickerState): EditState {
  const { hours, minutes } = readTime(editState, start);
  const isTyping = editState.inputValue !== undefined;
  return isTyping || isAt(datetime, hours, minutes) ? editState : { ...editState, ...startEntry(datetime) };
}

const isAt = (date: Date, hours: number, minutes: number): boolean =>
  date.getHours() === hours && date.getMinutes() === minutes;
