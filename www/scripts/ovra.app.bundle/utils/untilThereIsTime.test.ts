/*
 * Checks, on a stopped clock, that waiting alone ends the wait when no camera plays and nobody
 * touches anything.
 */
import { expect, test, vi } from 'vitest';
import { stopClock } from '../../../../test/browser/stopClock';
import { PageTypes } from '../libs/PageTypes';
import { UxConstants } from '../libs/UxConstants';
import ApplicationStore from '../stores/ApplicationStore';
import { untilThereIsTime } from './untilThereIsTime';

test('while a start waits for a web service, there is time for what keeps the screen awake', async () => {
  stopClock();
  const onTime = vi.fn();
  void untilThereIsTime().then(onTime);
  // One millisecond short of the timeout nothing may have happened; the next one ends the wait.
  await vi.advanceTimersByTimeAsync(UxConstants.timeout.medium - 1);
  expect(onTime).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(ApplicationStore.getCurrentPageInfo().pageId).toBe(PageTypes.splashScreen);
  expect(onTime).toHaveBeenCalledOnce();
});
