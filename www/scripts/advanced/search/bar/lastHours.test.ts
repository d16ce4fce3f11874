/*
 * Drives one selector through a day on a faked clock and reads from the recorded searches which
 * span each asked for, in hours from noon. Only Date is faked, so real timers go on for the page
 * actions.
 */
import { render } from 'lit-html';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { addSystem } from '../../address/testing/addSystem';
import { record } from '../../address/testing/record';
import { publish, subscribe } from '../../core/bus';
import { StateManager } from '../../systems/StateManager';
import { searchFrame } from '../searchFrame';
import { SearchSelector } from './SearchSelector';

const HOUR = 3_600_000;

test('the last two hours are searched at any time, until somebody chooses a span', async () => {
  const noon = Date.parse('2026-03-01T12:00:07.500Z');
  vi.useFakeTimers({ toFake: ['Date'], now: noon });
  onTestFinished(() => void vi.useRealTimers());
  const node = document.createElement('div');
  document.body.append(node);
  new StateManager();
  render(searchFrame(), node);
  // As the tree of cameras does, a moment later.
  subscribe('retrieveSearchMetadata', (_server, searched) => {
    // The 2 ms tell two spans apart: had the selector renewed its last hours here, they would
    // differ from the span just searched. That span would then count as chosen and stop moving.
    vi.setSystemTime(Date.now() + 2);
    publish('searchInputsSelected', searched, []);
  });
  new SearchSelector({ node });
  const { server, cameras } = addSystem('1', { cameras: [1] });
  const seen = record('retrieveSearchMetadata');
  /** The hours after noon that are searched when somebody comes for a camera so many hours after it. */
  const searchAt = (hours: number) => {
    vi.setSystemTime(noon + hours * HOUR);
    publish('setSearchInputs', cameras, []);
    return seen
      .at(-1)
      ?.slice(4, 6)
      .map((time) => (Number(time) - noon) / HOUR);
  };
  expect(searchAt(0)).toEqual([-2, 0]);
  expect(searchAt(1)).toEqual([-1, 1]);

  publish('retrieveSearchMetadata', server, cameras, [], new Date(noon), new Date(noon + HOUR), false); // as a zoom does
  expect(searchAt(3)).toEqual([0, 1]);
  await page.getByLabelText('End date').fill('2026-03-02');
  vi.setSystemTime(noon + 30 * HOUR);
  // The typed end is 13:00:00, 7.5 seconds short of 25 hours after noon, because a changed field
  // has only minutes.
  expect(searchAt(31)).toEqual([0, expect.closeTo(25, 1)]);
});
