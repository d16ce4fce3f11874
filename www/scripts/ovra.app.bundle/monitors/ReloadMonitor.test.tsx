/*
 * Announces reloads to the mounted monitor and mounts it anew to see what it logs of them.
 */
import { expect, test } from 'vitest';
import { startFakePhone } from '../../../../test/browser/fakePhone';
import { render } from '../../../../test/browser/render';
import { watchLog } from '../../../../test/browser/watchLog';
import { ReloadMonitor } from './ReloadMonitor';

test.each([
  { causes: [], log: [] },
  { causes: [7, 0], log: ['reload due to memory warning'] },
  { causes: [0, 7], log: ['reload due to unknown cause'] },
  { causes: [Number.NaN], log: ['reload due to unknown cause'] },
])('after reloads for $causes the next start, and only that, logs $log', async ({ causes, log }) => {
  // Zero stands for memory here, so the monitor must not take this cause for none. Of several
  // causes the last one counts: 7 and then 0 log the memory warning.
  const phone = startFakePhone({ reloadCauses: { memoryPressure: 0 } });
  const readLog = await watchLog('ReloadMonitor');
  const { redraw } = render(<ReloadMonitor />);
  for (const cause of causes) phone.announceReload(cause);
  // Another key makes React mount the monitor afresh, as a start would. The second start logs and
  // forgets the cause, so the third has nothing to tell.
  for (const start of [2, 3]) redraw(<ReloadMonitor key={start} />);
  expect(await readLog()).toEqual(log);
});
