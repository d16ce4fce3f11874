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

/** A camera of a system whose clock is ten minutes ahead of the browser's. */
async function findCameraAhead() {
  const { first } = await startDemoSystems({ recorders: ['testRoom'] });
  await loadSystem(first);
  const [camera] = first.cameras;
  if (!camera) throw new Error('The system has no camera.');
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() - 10 * MINUTE });
  onTestFinished(() => void vi.useRealTimers());
  const isKnown = () => Number(getSystemTime(camera.server)) - Date.now() > 9 * MINUTE;
  return { camera, isKnown };
}

const find = (entries: MenuEntries | undefined, text: string) =>
  (entries ?? []).flatMap((entry) => (typeof entry === 'object' && entry.text === text ? entry : []))[0];

test('the last minutes are replayed up to the present of the system', async () => {
  const { camera, isKnown } = await findCameraAhead();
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
  const range = seen.flatMap((message) => Object.values(Object(message.at(-1))));
  expect(range.map((time) => Math.round((Number(time) - Date.now()) / MINUTE))).toEqual([5, 10]);
});

test('the newest minutes of a system can be searched, also where they lie ahead of the browser’s clock', async () => {
  const node = document.createElement('div');
  document.body.append(node);
  onTestFinished(() => node.remove());
  render(searchFrame(), node);
  new SearchSelector({ node });
  const { camera, isKnown } = await findCameraAhead();
  publish('searchInputsSelected', [camera], []);
  await expect.poll(isKnown).toBe(true);
  const seen = record('retrieveSearchMetadata');
  const { date, time } = deviceClock.fieldsOf(new Date(Date.now() + 8 * MINUTE));
  const typed = time.slice(0, 5);
  await page.getByLabelText('End date').fill(date);
  await page.getByLabelText('End time').fill(typed);
  await page.getByRole('button', { name: 'Search', exact: true }).click();
  expect(seen.map((message) => message[5])).toEqual([deviceClock.read({ date, time: typed })]);
});
