import { hurry } from '@brinmoor/chain';
import { expect, onTestFinished, test, vi } from 'vitest';
import { startFakePhone } from '../../../../test/browser/fakePhone';
import { render } from '../../../../test/browser/render';
import type { FakePush } from '../host/fake/FakePush';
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

  push.fail(); // which says nothing of the registration
  push.setToken('another one');
  await expect.poll(getRegistration).toEqual({ id: 'another one', type });
  expect(PushNotificationsStore.getEnabled()).toBe(true);
});

test.each<{ why: string; hindrance: Partial<FakePush>; end: Partial<FakePush> }>([
  { why: 'out of reach', hindrance: { isReachable: false }, end: { isReachable: true } },
  { why: 'forbidden by the user', hindrance: { permission: 'refused' }, end: { permission: 'given' } },
])('while the push network is $why, a phone tries again, and no longer', async ({ hindrance, end }) => {
  onTestFinished(() => void appFlux.recycle('PushNotificationsStore'));
  const { push } = startFakePhone();
  const register = vi.spyOn(push, 'init');
  const failed = vi.spyOn(push, 'fail');
  Object.assign(push, hindrance);
  render(<PushNotifyMonitor />);
  await expect.poll(() => failed.mock.calls.length).toBe(1);
  expect(PushNotificationsStore.getEnabled()).toBe(false);

  Object.assign(push, end);
  await expect
    .poll(() => {
      hurry(); // as a page does that opens
      return PushNotificationsStore.getEnabled();
    })
    .toBe(true);
  hurry();
  expect(register).toHaveBeenCalledTimes(2);
});
