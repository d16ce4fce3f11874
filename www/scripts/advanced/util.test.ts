/*
 * Checks the helpers that host pages find under one object, and calls them through that object
 * alone. The cases for dates, times and steps compare returned values. Those for markup and alerts
 * go through the real page, since only parsing shows whether an escaped name comes back unchanged.
 */
import { expect, test } from 'vitest';
import { setTimeZone } from '../../../test/browser/setTimeZone';
import { util } from './util';

test.each([
  { at: '2024-03-01T00:00:05', date: '03/01/2024', time: '12:00:05 AM' },
  { at: '2024-11-12T09:05:07', date: '11/12/2024', time: '09:05:07 AM' },
  { at: '0999-01-01T12:30:00', date: '01/01/0999', time: '12:30:00 PM' },
  { at: '2024-01-01T22:01:02', date: '01/01/2024', time: '10:01:02 PM' },
])('$at is $date, $time', ({ at, date, time }) => {
  // A date and time without a zone is read as local time, so the expected text holds in whatever
  // zone the test runs.
  const instant = new Date(at);
  expect([util.dateString(instant), util.timeString(instant)]).toEqual([date, time]);
});

// AM and PM appear only in the rows with a day: 15:00 alone is 3:00.
test.each([
  { values: [0, 5], text: '12:05' },
  { values: [15, 0], text: '3:00' },
  { values: [15, 0, 'Mon', 12], text: '3PM Mon 12' },
  { values: [0, 7, 'Mon'], text: '12AM Mon:07' },
  { values: [12, 0, undefined, 12], text: '12 12' },
] as const)('the timeline marks $values as $text', ({ values: [hours, minutes, day, date], text }) => {
  expect(util.timeValuesToTimeString(hours, minutes, day, date)).toBe(text);
});

test('the offset from UTC is that of now, also after the clocks have changed', async () => {
  const offsets: number[] = [];
  for (const zone of ['Asia/Kolkata', 'Etc/GMT+2', 'UTC']) {
    // Etc zones count the other way round: GMT+2 lies two hours west of Greenwich, hence -2. An
    // offset kept from the first call would give 5.5 three times.
    await setTimeZone(zone);
    offsets.push(util.userTimeZoneOffset());
  }
  expect(offsets).toEqual([5.5, -2, 0]);
});

test('thumbnails never end before their panels do', () => {
  const start = new Date(0);
  // 300 seconds over 16 thumbnails are 18.75, rounded down to 18. For 5 seconds that would give 0,
  // so 1 is the least.
  expect(util.getInterval(start, new Date(300_000), { length: 16 })).toBe(18);
  expect(util.getInterval(start, new Date(5_000), { length: 16 })).toBe(1);
});

test('a name of a camera is safe in the markup of a host page, and its id is found there', () => {
  const name = `"Gate" & <img src=x onerror='alert(1)'>`;
  const place = document.createElement('div');
  place.innerHTML = `<p id="cam-1.5:2" title="${util.cleanString(name)}">${util.cleanString(name)}</p>`;

  // Unescaped, the dot and the colon would be read as the start of a class and of a pseudo-class.
  const paragraph = place.querySelector<HTMLElement>(util.escapeSelector('#cam-1.5:2'));
  expect([paragraph?.title, paragraph?.textContent]).toEqual([name, name]);
  expect(place.querySelector(`#${util.escapeSelector('cam-1.5:2')}`)).toBe(paragraph);
});

test("an alert of a host page shows markup, with names as they are, and doesn't come twice", () => {
  const name = 'Gate & <Yard>';
  // Equal markup gives the same template again, so the second call must not add a dialog: one
  // click has to leave none.
  for (const _failure of [1, 2]) util.alert(`<b>${util.cleanString(name)}</b> is gone.`);
  const shown = () => document.querySelector('dialog .message');
  expect([shown()?.textContent, shown()?.querySelector('b')?.textContent]).toEqual([
    `${name} is gone.`,
    name,
  ]);
  document.querySelector<HTMLElement>('dialog .fill')?.click();
  expect(shown()).toBeNull();
});

test('measuring leaves nothing on the page', () => {
  const before = document.body.innerHTML;
  expect(util.calculateScrollWidth()).toBeGreaterThanOrEqual(0);
  expect(util.getImageDimensions(new Image(30, 20))).toEqual({ height: 0, width: 0 });
  expect(document.body.innerHTML).toBe(before);
});
