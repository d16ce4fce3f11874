/*
 * Runs keys, tabs and days through the picker's state functions, with nothing rendered, and
 * compares two readings: the header's text from getShownEntry and the instant in picked. The two
 * can differ, since a lone 0 shows as 0 while the opening hour stays picked. The last tests set
 * the device's time zone first, to reach hours that the clocks skip or repeat.
 */
import { Clock, deviceClock, Moment } from '@brinmoor/recordings';
import { expect, test } from 'vitest';
import { setTimeZone } from '../../../../../../test/browser/setTimeZone';
import {
  chooseDay,
  chooseTab,
  editDate,
  editPeriod,
  editTime,
  getShownEntry,
  type PadKey,
  type PickerState,
  pressKey,
  startPicking,
} from './pickerState';

/**
 * Each key acts on the state that the one before it left. The index that reduce also passes is
 * ignored, as pressKey takes two parameters.
 */
const press = (state: PickerState, keys: readonly PadKey[]) => keys.reduce(pressKey, state);

/** What the header shows and what the owner hears, on a 24-hour clock. */
function readState(state: PickerState) {
  const { picked, selectedTab } = state;
  const { instant } = picked;
  const { hoursValue, minutesValue, periodValue, editingType } = getShownEntry(state);
  return {
    shown: `${hoursValue}:${minutesValue} ${periodValue}`,
    picked: `${instant.getHours()}:${instant.getMinutes()}:${instant.getSeconds()}`,
    fills: editingType,
    selectedTab,
  };
}

// A first digit waits for a second if ten times it still fits the field: 1 gives 10, within 12,
// and waits; 7 gives 70 and becomes 07 at once. A second digit that overshoots is dropped while
// the first goes on waiting, so 1, 5, 1 ends as 11. Minutes go up to 59, so 5 waits and 8 doesn't.
test.each<{ keys: PadKey[]; shown: string; picked: string; fills: string }>([
  { keys: [], shown: '03:07 PM', picked: '15:7:0', fills: 'hours' },
  { keys: [1], shown: '1:07 PM', picked: '13:7:0', fills: 'hours' },
  { keys: [7], shown: '07:07 PM', picked: '19:7:0', fills: 'minutes' },
  { keys: [1, 5], shown: '1:07 PM', picked: '13:7:0', fills: 'hours' },
  { keys: [1, 5, 1], shown: '11:07 PM', picked: '23:7:0', fills: 'minutes' },
  { keys: [0, 0, 5], shown: '05:07 PM', picked: '17:7:0', fills: 'minutes' },
  { keys: [1, 2, 3, 0], shown: '12:30 PM', picked: '12:30:0', fills: 'done' },
  { keys: [1, 2, 0, 0], shown: '12:00 PM', picked: '12:0:0', fills: 'done' },
  { keys: [4, 8], shown: '04:08 PM', picked: '16:8:0', fills: 'done' },
  { keys: [4, 8, 5, 'X', 'nav'], shown: '04:08 PM', picked: '16:8:0', fills: 'done' },
  { keys: [1, 'nav', 5], shown: '01:5 PM', picked: '13:5:0', fills: 'minutes' },
  { keys: [4, 3, 'nav'], shown: '04:03 PM', picked: '16:3:0', fills: 'done' },
  // A lone 0 is no time: what the picker was opened with is shown, and reported.
  { keys: [0], shown: '0:07 PM', picked: '15:7:0', fills: 'hours' },
  { keys: [0, 'nav'], shown: '03:07 PM', picked: '15:7:0', fills: 'minutes' },
  { keys: ['nav', 0, 'nav'], shown: '03:07 PM', picked: '15:7:0', fills: 'done' },
  { keys: [1, 'X'], shown: '03:07 PM', picked: '15:7:0', fills: 'hours' },
  { keys: [9, 5, 'X'], shown: '09:07 PM', picked: '21:7:0', fills: 'minutes' },
])('from 03:07 PM, the keys $keys lead to $shown', ({ keys, ...expected }) => {
  // The start has 42 seconds, yet 0 is expected even without a key: choosing the time tab already
  // cuts the moment down to its minute.
  const timeTab = chooseTab(startPicking(new Moment(new Date(2025, 11, 4, 15, 7, 42))), 'time');
  expect(readState(press(timeTab, keys))).toEqual({ ...expected, selectedTab: 'time' });
});

const open = (hours: number, minutes: number) =>
  startPicking(new Moment(new Date(2025, 11, 4, hours, minutes, 42)));
const onTimeTab = (state: PickerState, ...keys: PadKey[]) => press(chooseTab(state, 'time'), keys);

// Only the untouched state still has its 42 seconds. 12 AM is read as 12 % 12 + 0, hour 0. A lone
// 0 that is left gives way to the opening 03, which makes 3 with AM and 15 with PM.
test.each([
  { story: 'opened', state: open(15, 7), shown: '03:07 PM', picked: '15:7:42' },
  { story: 'both tabs seen', state: editDate(onTimeTab(open(15, 7))), shown: '03:07 PM', picked: '15:7:0' },
  { story: 'half past midnight', state: onTimeTab(open(0, 30)), shown: '12:30 AM', picked: '0:30:0' },
  {
    story: 'noon made midnight',
    state: editPeriod(onTimeTab(open(9, 0), 1, 2), 'AM'),
    shown: '12:00 AM',
    picked: '0:0:0',
  },
  {
    story: 'the hour left as it was, in the morning instead',
    state: editPeriod(onTimeTab(open(15, 7), 0, 'nav'), 'AM'),
    shown: '03:07 AM',
    picked: '3:7:0',
  },
  {
    story: 'a lone 0 left by a tap on the tab',
    state: chooseTab(onTimeTab(open(15, 7), 0), 'date'),
    shown: '03:07 PM',
    picked: '15:7:0',
  },
])('$story: $shown', ({ state, shown, picked }) => {
  expect(readState(state)).toMatchObject({ shown, picked });
});

test('what changes no time is not reported', () => {
  const typing = onTimeTab(open(15, 7), 1);
  expect(editTime(typing, 'hours')).toBe(typing);
  // The waiting 1 becomes 01, but it was read as 13:07 before, too. So picked must stay the same
  // object, as a new one means that there is something to report.
  const minutes = editTime(typing, 'minutes');
  expect(readState(minutes)).toMatchObject({ shown: '01:07 PM', fills: 'minutes' });
  const done = press(minutes, [3, 0]);
  const back = pressKey(done, 'done');
  expect(readState(back)).toMatchObject({ selectedTab: 'date', fills: 'done' });
  expect(editDate(back)).toBe(back);
  expect(minutes.picked).toBe(typing.picked);
  expect(back.picked).toBe(done.picked);
});

// Berlin skips from 02:00 to 03:00, Santiago from 00:00 to 01:00. At midnight, a step the wrong
// way would end on the day before.
test.each([
  {
    zone: 'Europe/Berlin',
    days: ['2025-03-29', '2025-03-30', '2025-03-31'],
    skipped: '02:30',
    shown: '03:30 AM',
  },
  {
    zone: 'America/Santiago',
    days: ['2025-09-06', '2025-09-07', '2025-09-08'],
    skipped: '00:30',
    shown: '01:30 AM',
  },
])(
  'an hour that the clocks of $zone skip changes neither day nor minute, and a recorder may have it',
  async (given) => {
    await setTimeZone(given.zone);
    const [before = '', day = '', after = ''] = given.days;
    const open = (clock: Clock) => {
      const moment = Moment.pick({ date: after, time: given.skipped }, clock);
      if (!moment) throw new Error('There is no such time.');
      return startPicking(moment);
    };
    const onTheDay = chooseDay(open(deviceClock), day);
    expect(readState(onTheDay).shown).toBe(given.shown);
    expect(onTheDay.picked.fields.date).toBe(day);
    // The entry keeps the typed time while picked moves an hour on, so a day that has the skipped
    // time gets it back.
    expect(chooseDay(onTheDay, before).picked.fields).toMatchObject({
      date: before,
      time: `${given.skipped}:00.000`,
    });

    const ofRecorder = chooseDay(open(new Clock(5.75)), day);
    expect(ofRecorder.picked.fields).toEqual({ date: day, time: `${given.skipped}:00.000` });
  },
);

test('of a time that the clocks repeat, the second one stays the second', async () => {
  await setTimeZone('Europe/Berlin');
  // In Berlin 02:30 comes at 00:30 and again at 01:30 UTC on this day. Picked anew from its digits
  // it would be the first, so the seconds have to be cut from the instant itself.
  const second = new Moment(new Date('2025-10-26T01:30:42Z'));
  expect(onTimeTab(startPicking(second)).picked.instant).toEqual(new Date('2025-10-26T01:30:00Z'));
});
