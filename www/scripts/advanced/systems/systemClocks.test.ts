/*
 * Makes the clock of a demo system differ from the browser's and checks that replay and search go
 * by the system's time. A camera is found first, then the menu or the search form is set up, and
 * the test waits until the lead of the system has become known. The times in the published
 * messages are then compared with the browser's clock, in whole minutes.
 */
import { deviceClock } from '@brinmoor/recordings';
import { render } from 'lit-html';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { record } from '../address/testing/record';
import { publish } from '../core/bus';
import { mode } from '../core/types';
import type { MenuEntries } from '../kit/menu/entries';
import { menuOf } from '../panels/menu/menuOf';
import { SearchSelector } from '../search/bar/SearchSelector';
import { searchFrame } from '../search/searchFrame';
import { state } from '../state/state';
import { loadSystem } from './loadSystem';
import { StateManager } from './StateManager';
import { getSystemTime } from './systemClocks';
import { startDemoSystems } from './testing/startDemoSystems';

const MINUTE = 60_000;

new StateManager();

/** A camera of a system whose clock is so many minutes ahead of the browser's. */
async function findCamera(lead: number) {
  const { first } = await startDemoSystems({ recorders: ['testRoom'] });
  await loadSystem(first);
  const [camera] = first.cameras;
  if (!camera) throw new Error('The system has no camera.');
  // The browser's clock is moved instead of the recorder's: for a lead of 10 it is set 10 minutes
  // back. With `Date` alone faked it stands still there, while real timers go on for polling and
  // streams.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() - lead * MINUTE });
  onTestFinished(() => void vi.useRealTimers());
  // Until a frame has told the time, the system counts as level with the browser, so a lead of 10
  // is off by 10 minutes and this is false. It allows less than a minute of error.
  const isKnown = () => Math.abs(+getSystemTime(camera.server) - Date.now() - lead * MINUTE) < MINUTE;
  return { camera, isKnown };
}

/**
 * Takes undefined entries as well, so that calls can be nested through submenus and a missing
 * level just ends in undefined.
 */
const find = (entries: MenuEntries | undefined, text: string) =>
  (entries ?? []).flatMap((entry) => (typeof entry === 'object' && entry.text === text ? entry : []))[0];

test('the last minutes are replayed up to the present of the system', async () => {
  const { camera, isKnown } = await findCamera(10);
  publish('modeChange', mode.live);
  state.currentPanelItems.items = [camera];
  onTestFinished(() => {
    state.currentPanelItems.items = [];
  });
  const marks = { interval: 0, exportStart: null, exportEnd: null, readTime: () => null };
  const menu = menuOf(0, { isMapZoomed: false, marks }, () => {});
  await expect.poll(isKnown).toBe(true);
  const seen = record('quickReplayHash');
  find(find(find(menu, 'Quick Replay')?.entries, 'Video')?.entries, 'Last 5 minutes')?.onChoose?.();
  // The last argument of the message holds the times of the range as its values.
  const range = seen.flatMap((message) => Object.values(Object(message.at(-1))));
  // The system's present is 10 minutes ahead of the browser's, so its last 5 minutes run from 5 to
  // 10.
  expect(range.map((time) => Math.round((Number(time) - Date.now()) / MINUTE))).toEqual([5, 10]);
});

/** The fields of a search, for a camera of a system whose time is known. */
async function prepareSearch(lead: number) {
  const { camera, isKnown } = await findCamera(lead);
  const node = document.createElement('div');
  document.body.append(node);
  onTestFinished(() => node.remove());
  render(searchFrame(), node);
  new SearchSelector({ node });
  publish('searchInputsSelected', [camera], []);
  // Deselects again, as the bus outlives the test.
  onTestFinished(() => publish('searchInputsSelected', [], []));
  await expect.poll(isKnown).toBe(true);
  return record('retrieveSearchMetadata');
}

const search = () => page.getByRole('button', { name: 'Search', exact: true }).click();

test('the usual search reaches up to the present of a system whose clock is ahead', async () => {
  const seen = await prepareSearch(10);
  const { time } = deviceClock.fieldsOf(new Date(Date.now() + 10 * MINUTE));
  await expect.element(page.getByLabelText('End time')).toHaveValue(time.slice(0, 5));
  await search();
  // Argument 5 of the message is the end of the search. One entry in the list also proves that a
  // single search was sent.
  expect(seen.map((message) => Math.round((Number(message[5]) - Date.now()) / MINUTE))).toEqual([10]);
});

// In the first case the typed end is 8 minutes ahead of the browser but 2 minutes before the
// system's present. In the second the system is 10 hours behind, so an end one hour ago lies 9
// hours after its present.
test.each([
  { what: 'the newest minutes of a system whose clock is ahead', lead: 10, typed: 8 },
  { what: 'what a system has recorded before its clock fell back', lead: -600, typed: -60 },
])('$what can be searched', async ({ lead, typed }) => {
  const seen = await prepareSearch(lead);
  const { date, time } = deviceClock.fieldsOf(new Date(Date.now() + typed * MINUTE));
  const minute = time.slice(0, 5);
  await page.getByLabelText('End date').fill(date);
  await page.getByLabelText('End time').fill(minute);
  await search();
  // The end has to arrive exactly as typed, without being cut to the present of either clock.
  expect(seen.map((message) => message[5])).toEqual([deviceClock.read({ date, time: minute })]);
});
