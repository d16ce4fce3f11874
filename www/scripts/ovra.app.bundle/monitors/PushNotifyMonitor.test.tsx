import { expect, onTestFinished, test } from 'vitest';
import { startFakePhone } from '../../../../test/browser/fakePhone';
import { render } from '../../../../test/browser/render';
import { appFlux } from '../libs/appFlux';
import PushNotificationsStore from '../stores/PushNotificationsStore';
import { PushNotifyMonitor } from './PushNotifyMonitor';

test.each([
  { platform: 'Android', type: 3, badge: 3, options: {} },
  { platform: 'iOS', type: 0, badge: 0, options: { ios: { badge: 'true', sound: 'true', alert: 'true' } } },
] as const)('follows how the push network knows a phone with $platform', async (expected) => {
  const { platform, type, badge, options } = expected;
  onTestFinished(() => void appFlux.recycle('PushNotificationsStore'));
  const { push } = startFakePhone({ device: { platform } });
  const getRegistration = () => PushNotificationsStore.getState().registration;
  render(<PushNotifyMonitor />);
  await expect.poll(getRegistration).toEqual({ id: push.token, type });
  expect([push.badge, push.options]).toEqual([badge, options]);

  push.fail();
  await expect.poll(PushNotificationsStore.getEnabled).toBe(false);
  push.setToken('another one');
  await expect.poll(PushNotificationsStore.getEnabled).toBe(true);
  expect(getRegistration()).toEqual({ id: 'another one', type });
});
