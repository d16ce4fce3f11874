/*
 * Drives the date button and its picker in a real browser page, against the app's own stores and
 * actions. A test sets the device's time zone, puts a search in the stores, moves it to a time and
 * renders the button; then it reads the button's accessible name or taps through the dialog. What
 * a pick did is read back from the stores, or caught as the action that asks for another search.
 * The stores are shared by the whole page, so the order matters: zone, search, time, then taps.
 */
import { Clock } from '@brinmoor/recordings';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { nextAction } from '../../../../test/browser/nextAction';
import { render } from '../../../../test/browser/render';
import { seeLive } from '../../../../test/browser/seeLive';
import { setTimeZone } from '../../../../test/browser/setTimeZone';
import { showSearch } from '../../../../test/browser/showSearch';
import * as KZWEB2 from '../../api-v2';
import PanelActions from '../actions/PanelActions';
import SearchActions from '../actions/SearchActions';
import { PanelGroupTypes } from '../libs/video/PanelGroupTypes';
import PanelStore from '../stores/PanelStore';
import SearchStore from '../stores/SearchStore';
import { Camera } from '../types/Camera';
import { SearchDatePicker } from './SearchDatePicker';

const recorder = new KZWEB2.Server(new KZWEB2.Service('https://gate.example/'), 'Gate', '1');
const items = ['Main Gate', 'Yard'].map((name, id) => new Camera(new KZWEB2.Camera(recorder, id, 0, name)));
/**
 * The Z pins the text to UTC. Without it, a date with a time would be read in the zone that the
 * test has just given the device.
 */
const utc = (time: string) => new Date(`${time}Z`);

/** A search from 10:00 to 18:00 UTC that stands at 15:04. @param gmtOffset given where it shows the recorder's time */
function showButton(gmtOffset?: number) {
  showSearch({
    items,
    start: utc('2024-03-04T10:00'),
    end: utc('2024-03-04T18:00'),
    clock: new Clock(gmtOffset),
  });
  SearchActions.setTime(utc('2024-03-04T15:04:05'));
  render(<SearchDatePicker />);
}

// All rows show one instant, 15:04:05 UTC. At 9.5 hours ahead that is 24:34:05, so the date moves
// on to Mar 05 as well. An offset of 0 still counts as the recorder's time and gets its zone,
// unlike an offset that is left out.
test.each([
  { zone: 'UTC', text: 'Mar 04,2024 3:04:05 PM' },
  { zone: 'Asia/Kathmandu', text: 'Mar 04,2024 8:49:05 PM' },
  { zone: 'UTC', gmtOffset: 0, text: 'Mar 04,2024 3:04:05 PM (0 GMT)' },
  { zone: 'America/New_York', gmtOffset: 9.5, text: 'Mar 05,2024 12:34:05 AM (9.5 GMT)' },
  { zone: 'Asia/Kathmandu', gmtOffset: -5, text: 'Mar 04,2024 10:04:05 AM (-5 GMT)' },
])(
  'with the device at $zone and the recorder at $gmtOffset, the button says $text',
  async ({ zone, gmtOffset, text }) => {
    await setTimeZone(zone);
    showButton(gmtOffset);
    await expect.element(page.getByRole('button')).toHaveAccessibleName(text); // all of it: a time of the device names no zone
  },
);

// Berlin goes from GMT+2 to GMT+1 at 01:00 UTC on this day, so 00:30 and 01:30 UTC both read 2:30.
// Only these two need the offset to be told apart; the half hours before and after go without.
test.each([
  { time: '2024-10-26T23:30', text: 'Oct 27,2024 1:30:00 AM' },
  { time: '2024-10-27T00:30', text: 'Oct 27,2024 2:30:00 AM (2 GMT)' },
  { time: '2024-10-27T01:30', text: 'Oct 27,2024 2:30:00 AM (1 GMT)' },
  { time: '2024-10-27T02:30', text: 'Oct 27,2024 3:30:00 AM' },
])('as the clocks go back, the button says $text', async ({ time, text }) => {
  await setTimeZone('Europe/Berlin');
  showButton();
  SearchActions.setTime(utc(time));
  await expect.element(page.getByRole('button')).toHaveAccessibleName(text);
});

test('whoever has the focus on the button hears its time once, and no running time', async () => {
  await setTimeZone('UTC');
  showButton();
  const button = page.getByRole('button');
  const playTo = async (second: number) => {
    SearchActions.setTime(utc(`2024-03-04T15:04:0${second}`));
    await expect.element(button).toHaveTextContent(`3:04:0${second} PM`);
  };
  // The name is kept only while the speed is above 0 and the button has the focus, so playback has
  // to run before the tab key is pressed.
  PanelActions.setPlaybackSpeed(PanelGroupTypes.search, 1);
  await playTo(6);
  await userEvent.tab();
  await playTo(7);
  // The text has moved on to second 7, but the name is still that of second 6, when the focus
  // came. Stopping playback lets go of the kept name, and the current time is heard.
  await expect.element(button).toHaveAccessibleName('Mar 04,2024 3:04:06 PM');
  PanelActions.setPlaybackSpeed(PanelGroupTypes.search, 0);
  await expect.element(button).toHaveAccessibleName('Mar 04,2024 3:04:07 PM');
});

test('the picker opens where the search stands by now', async () => {
  await setTimeZone('UTC');
  showButton();
  // Moves on after the button was drawn at 15:04:05. A picker that remembered its first drawing
  // would hand back that time on OK.
  SearchActions.setTime(utc('2024-03-04T16:20'));
  await page.getByRole('button').click();
  await page.getByRole('button', { name: 'OK' }).click();
  expect(SearchStore.getTime()).toEqual(utc('2024-03-04T16:20'));
});

test('the time that is playing can be picked where the clock of the recorder is ahead', async () => {
  const playing = new Date(Date.now() + 5 * 60_000);
  showButton();
  // Ten minutes ahead is more than the five of the playing time, so the picker's latest time has
  // to come from the recorder: by the device's clock, the playing time would still lie in the
  // future.
  for (const item of items) seeLive(item, 10 * 60_000);
  SearchActions.setTime(playing);
  await page.getByRole('button').click();
  await expect.element(page.getByRole('button', { name: 'OK' })).toBeEnabled();
  await expect.element(page.getByRole('status')).toBeEmptyDOMElement();
});

/** Picks another time of the day in a search that shows the time of a recorder three hours east of Greenwich. */
async function pickTime(...keys: string[]) {
  await setTimeZone('America/New_York');
  showButton(3);
  // Listens before the first tap, or the search could be asked for unheard.
  const searched = nextAction(SearchActions.getSearch);
  await tapThroughPicker(...keys, 'OK');
  // Wrapped in an object, since an async function waits for a promise that it returns, and a pick
  // within the search never asks for another one.
  return { searched };
}

async function tapThroughPicker(...keys: string[]) {
  await page.getByRole('button', { name: /^Mar 04,2024/ }).click();
  await page.getByRole('tab', { name: 'Time' }).click();
  // Exact, because a name such as "1" would otherwise match any button whose name contains it.
  for (const name of keys) await page.getByRole('button', { name, exact: true }).click();
}

test('a time that the search covers is played from', async () => {
  // The picker opens at 6:04 PM and no key changes the half of the day, so this is 1:00 PM at the
  // recorder: 10:00 UTC, the very start of the search, which still counts as covered.
  await pickTime('0', '1', '0', '0');
  expect(SearchStore.getTime()).toEqual(utc('2024-03-04T10:00'));
  expect(PanelStore.getPlaybackSpeed(PanelGroupTypes.search)).toBe(1);
  expect(SearchStore.getMetadata()).not.toBeNull();
});

test('another time is searched for, with what lies around it', async () => {
  // 11:30 AM three hours east is 08:30 UTC, before the search begins at 10:00. The new one reaches
  // four hours to either side and keeps the cameras and the clock.
  const { searched } = await pickTime('1', '1', '3', '0', 'AM');
  expect((await searched).payload).toMatchObject({
    items,
    start: utc('2024-03-04T04:30'),
    end: utc('2024-03-04T12:30'),
    playFrom: utc('2024-03-04T08:30'),
    clock: new Clock(3),
  });
  expect(SearchStore.getTime()).toEqual(utc('2024-03-04T08:30'));
});

// Device and keys are both in UTC here: 4 PM lies between 10:00 and 18:00, while 4 AM needs a new
// search, which must not lose the focus or the view.
test.each([
  { choice: 'no other time', keys: ['Cancel'] },
  { choice: 'a time that was searched', keys: ['0', '4', '0', '0', 'PM', 'OK'] },
  { choice: 'another time', keys: ['0', '4', '0', '0', 'AM', 'OK'] },
])('a camera that is enlarged stays so, with its digital-PTZ view, for $choice', async ({ keys }) => {
  await setTimeZone('UTC');
  showButton();
  const [, camera] = items;
  const panel = { id: PanelGroupTypes.search, slot: 1 };
  PanelActions.setFocusCamera({ groupId: panel.id, slot: panel.slot, camera });
  PanelActions.createDigitalPtzForSlot({ ...panel, camera: camera as Camera, type: 'dewarp' });
  await tapThroughPicker(...keys);
  expect(PanelStore.getFocusCamera(panel.id)).toMatchObject({ slot: panel.slot });
  expect(PanelStore.getCameraForSlot(panel.id, panel.slot)?.digitalPtzView?.kind).toBe('dewarp');
});
