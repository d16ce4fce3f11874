import type { Moment } from '@brinmoor/recordings';
import { dateHoursText, dateMinutesText, datePeriodText } from '../../../libs/UiUtils';

export type Period = 'AM' | 'PM';
export type TimeField = 'hours' | 'minutes';

/** A time of day while it is being typed, as the header shows it. */
export type EditState = {
  /** What the number pad fills: nothing while the calendar shows, "done" when both fields are filled. */
  editingType?: TimeField | 'done';
  /** The first digit of a field, while it waits for the second. */
  inputValue?: number;
  hoursValue: string;
  minutesValue: string;
  periodValue: Period;
};

const LARGEST = { hours: 12, minutes: 59 } as const;
const NEXT = { hours: 'minutes', minutes: 'done' } as const;

export const startEntry = (start: Moment): EditState => ({
  hoursValue: startingText(start, 'hours'),
  minutesValue: startingText(start, 'minutes'),
  periodValue: datePeriodText(start.instant, start.clock),
});

/** Takes a digit for the field that is being filled. One that leads to no time of day changes nothing. */
export function handleNumKey(entry: EditState, digit: number): EditState {
  const { editingType: field, inputValue: first } = entry;
  if (!isField(field)) return entry;
  if (first === undefined && digit * 10 <= LARGEST[field]) {
    return { ...write(entry, field, `${digit}`), inputValue: digit };
  }
  const text = `${first ?? 0}${digit}`;
  if (Number(text) > LARGEST[field] || (field === 'hours' && text === '00')) return entry;
  return { ...write(entry, field, text), editingType: NEXT[field], inputValue: undefined };
}

/** Gives the field that is being filled the time back that the picker was opened with. */
export function handleDeleteKey(entry: EditState, start: Moment): EditState {
  const { editingType: field } = entry;
  return isField(field)
    ? { ...write(entry, field, startingText(start, field)), inputValue: undefined }
    : entry;
}

export function handleNavKey(entry: EditState, start: Moment): EditState {
  const { editingType: field } = entry;
  return isField(field) ? fill(entry, start, NEXT[field]) : entry;
}

/** Ends the field that is being filled, and begins with another one. */
export const fill = (entry: EditState, start: Moment, editingType: EditState['editingType']): EditState => ({
  ...complete(entry, start),
  editingType,
  inputValue: undefined,
});

/** The time of day on a 24-hour clock. */
export function readTime(entry: EditState, start: Moment): { hours: number; minutes: number } {
  const { hoursValue, minutesValue, periodValue } = complete(entry, start);
  const hours = (Number(hoursValue) % 12) + (periodValue === 'PM' ? 12 : 0);
  return { hours, minutes: Number(minutesValue) };
}

/** Makes a lone digit a whole field. A lone 0 is none yet, and stands for the time that the picker was opened with. */
function complete(entry: EditState, start: Moment): EditState {
  const { editingType: field, inputValue: first } = entry;
  if (first === undefined || !isField(field)) return entry;
  return write(entry, field, first === 0 ? startingText(start, field) : `0${first}`);
}

const isField = (type: EditState['editingType']): type is TimeField => type === 'hours' || type === 'minutes';

const write = (entry: EditState, field: TimeField, text: string): EditState =>
  field === 'hours' ? { ...entry, hoursValue: text } : { ...entry, minutesValue: text };

const startingText = ({ instant, clock }: Moment, field: TimeField): string =>
  field === 'hours' ? dateHoursText(instant, clock) : dateMinutesText(instant, clock);
