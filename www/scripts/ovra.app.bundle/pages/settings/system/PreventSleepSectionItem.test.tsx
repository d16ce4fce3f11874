/*
 * Renders both sections that contain the row about sleep. A choice made in one must show in the
 * other and reach the phone, and neither may show the row where the screen can't be kept awake.
 */
import { beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { startFakePhone } from '../../../../../../test/browser/fakePhone';
import { forgetRun } from '../../../../../../test/browser/forgetRun';
import { render } from '../../../../../../test/browser/render';
import { SleepMonitor } from '../../../monitors/SleepMonitor';
import { ActivityTimeoutSectionItem } from './ActivityTimeoutSectionItem';
import { DeviceSettingsSection } from './DeviceSettingsSection';

/** Each has the row. */
const Sections = () => (
  <>
    <DeviceSettingsSection />
    <ActivityTimeoutSectionItem />
  </>
);
const rows = page.getByRole('button', { name: 'Prevent Sleep' });

beforeEach(forgetRun);

test('the screen stays awake as soon as the user wants that, and both rows say so', async () => {
  const phone = startFakePhone();
  // The rows merely store the choice; SleepMonitor is rendered beside them so that the phone gets
  // to hear of it.
  render(
    <>
      <SleepMonitor />
      <Sections />
    </>,
  );
  expect(rows.elements()).toHaveLength(2);
  const row = rows.first();
  expect(row).toHaveAccessibleDescription('Never');
  await row.click();
  await page.getByRole('radio', { name: 'Always' }).click();
  await expect.poll(() => phone.isKeptAwake).toBe(true);
  expect(row).toHaveAccessibleDescription('Always');
  // The second row was never touched. It follows because both read the same option from the
  // container.
  expect(rows.last()).toHaveAccessibleDescription('Always');
});

// Two ways to the same answer of canStayAwake: a browser has no phone shell at all, and this phone
// has a shell without a wake lock.
test.each([
  { where: 'in a browser', start: () => {} },
  { where: 'on a phone that lets nobody', start: () => void startFakePhone({ wakeLock: undefined }) },
])('nothing is offered $where', ({ start }) => {
  start();
  render(<Sections />);
  expect(rows).not.toBeInTheDocument();
  expect(page.getByText('Device Settings')).not.toBeInTheDocument();
});
