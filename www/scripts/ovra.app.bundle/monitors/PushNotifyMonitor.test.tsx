/*
 * Runs the monitor on a fake phone and follows two things: what the store learns of the
 * registration, and how often the push network is asked. The phone can be out of reach, refuse, or
 * lack a network, and each has its own reason to ask again: time, the user's return, or the
 * network's. `startPhone` prepares such a phone and counts the calls of `init` from the start of
 * the test, so the numbers given to `expectAttempts` add up.
 */
import { hurry } from '@brinmoor/chain';
import { expect, onTestFinished, test, vi } from 'vitest';
import { startFakePhone } from '../../../../test/browser/fakePhone';
import { forgetRun } from '../../../../test/browser/forgetRun';
import { render } from '../../../../test/browser/render';
import { stopTimers } from '../../../../test/browser/stopTimers';
import ApplicationActions from '../actions/ApplicationActions';
import PushNotificationsActions from '../actions/PushNotificationsActions';
import type { FakePush } from '../host/fake/FakePush';
import { setNetwork } from '../host/fake/setNetwork';
import { appFlux } from '../libs/appFlux';
import PushNotificationsStore from '../stores/PushNotificationsStore';
import SystemAlertsStore from '../stores/SystemAlertsStore';
import { PushNotificationTypes } from '../types/PushNotificationTypes';
import { followRunState } from './followRunState';
import { PushNotifyMonitor } from './PushNotifyMonitor';

test.each([
  { platform: 'Android', type: 3, badge: 3, options: { android: { clearNotifications: false } } },
  { platform: 'iOS', type: 0, badge: 0, options: { ios: { badge: 'true', sound: 'true', alert: 'true' } } },
] as const)('follows how the push network knows a phone with $platform', async (expected) => {
  const { platform, type, badge, options } = expected;
  // The store outlives a test, so its registration is cleared away for the next one.
  onTestFinished(() => void appFlux.recycle('PushNotificationsStore'));
  const { push } = startFakePhone({ device: { platform } });
  const removal = vi.spyOn(push, 'onRemoval');
  const getRegistration = () => PushNotificationsStore.getState().registration;
  render(<PushNotifyMonitor />);
  // The monitor loads its listener by a dynamic import, so the registration comes some time after
  // rendering.
  await expect.poll(getRegistration).toEqual({ id: push.token, type });
  expect([push.badge, push.options]).toEqual([badge, options]);
  // Going to the background and back is no reason to give up listening, so no removal may follow.
  ApplicationActions.setRunState(true);
  ApplicationActions.setRunState(false);
  expect(removal).not.toHaveBeenCalled();

  push.fail(); // which says nothing of the registration
  // A new token replaces the id in the store, while the type stays that of the platform.
  push.setToken('another one');
  await expect.poll(getRegistration).toEqual({ id: 'another one', type });
  expect(PushNotificationsStore.getEnabled()).toBe(true);
});

/** A phone on which the application has yet to be known, and which can put it aside. */
function startPhone(platform: 'Android' | 'iOS', traits: Partial<FakePush>) {
  forgetRun();
  stopTimers();
  const phone = startFakePhone({ device: { platform } });
  // The traits and the spy have to be in place before the monitor is rendered, or the first
  // attempt would meet another phone or go uncounted.
  Object.assign(phone.push, traits);
  onTestFinished(followRunState());
  onTestFinished(() => void appFlux.recycle('PushNotificationsStore'));
  const asked = vi.spyOn(phone.push, 'init');
  render(<PushNotifyMonitor />);
  return {
    phone,
    asked,
    /** Lets a minute pass, after which the network or the user has been asked so often in all. */
    async expectAttempts(count: number) {
      await expect.poll(() => asked.mock.calls.length).toBeGreaterThan(0); // what asks comes late
      await vi.advanceTimersByTimeAsync(60_000);
      expect(asked).toHaveBeenCalledTimes(count);
    },
  };
}

const { getEnabled, isOffered } = PushNotificationsStore;

/** Has the user want a notification, as a run before has stored it, or a backup. */
const wantNotification = () =>
  PushNotificationsActions.loadStorageData({
    subscriptions: [{ key: 'siren', type: PushNotificationTypes.eventMonitoring, serviceKey: 'web1' }],
  });

const getAlerts = () => SystemAlertsStore.getAlerts().filter(({ kind }) => kind === 'silentPhone');

test('a push network that is out of reach is asked again by itself, and no longer than that', async () => {
  const { phone, asked, expectAttempts } = startPhone('Android', { isReachable: false });
  await expect.poll(() => asked.mock.calls.length).toBe(1);
  // Six seconds are enough for one more attempt, which fails as well.
  await vi.advanceTimersByTimeAsync(6000);
  expect([asked.mock.calls.length, getEnabled()]).toEqual([2, false]);
  phone.push.isReachable = true;
  hurry(); // as a page does that opens
  // `hurry` brings the third attempt forward. It succeeds, and the minute that passes in here
  // shows that no fourth follows.
  await expectAttempts(3);
  expect(getEnabled()).toBe(true);
});

test.each([
  { platform: 'Android', tellsRefusal: true },
  { platform: 'Android', tellsRefusal: false },
  { platform: 'iOS', tellsRefusal: false },
] as const)(
  'who has refused on $platform is asked again when they come back, told: $tellsRefusal',
  async (traits) => {
    const { platform, tellsRefusal } = traits;
    const { phone, expectAttempts } = startPhone(platform, { permission: 'refused', tellsRefusal });
    // Unlike a network out of reach, a refusal is not tried again as time passes: one attempt is
    // all there is after a minute.
    await expectAttempts(1);
    expect([getAlerts().length, isOffered()]).toEqual([0, false]);
    wantNotification();
    // The refusal matters to the user only once they want a notification, so the alert and the
    // offer appear with the first subscription.
    expect([getAlerts().length, isOffered()]).toEqual([1, true]);
    // Even a call to hurry does not ask a user again who has refused.
    hurry();
    await expectAttempts(1);

    phone.pause();
    // Coming back to the application is what allows the second attempt, and it is refused again.
    phone.resume();
    await expectAttempts(2);
    phone.pause();
    phone.push.permission = 'given'; // in the system's settings
    phone.resume();
    await expectAttempts(3);
    expect([getAlerts().length, getEnabled()]).toEqual([0, true]);
    phone.pause();
    phone.resume();
    // Once permission is given, another return asks no more, so the count stays at three.
    await expectAttempts(3);
  },
);

test('who allows notifications without a network gets them once there is one', async () => {
  const { phone, expectAttempts } = startPhone('Android', { permission: 'notAsked' });
  setNetwork(phone.shell, false);
  onTestFinished(() => setNetwork(phone.shell, true));
  wantNotification();
  await expectAttempts(1);
  // A missing network is no refusal: although a notification is wanted, no alert blames the phone.
  expect(getAlerts()).toEqual([]);
  // The return of the network alone brings the second attempt, without a pause or a call to hurry.
  setNetwork(phone.shell, true);
  await expectAttempts(2);
  expect(getEnabled()).toBe(true);
});
