/*
 * Checks which settings areas are offered, where a tap on each leads, and what the page history
 * holds afterwards. The history matters most, as it decides where the way back goes. Tests build
 * it with real page changes and then render the page in question by hand, since nothing here draws
 * the current page by itself.
 */
import type { ReactNode } from 'react';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { finger } from '../../../../../test/browser/finger';
import { forgetRun } from '../../../../../test/browser/forgetRun';
import { render } from '../../../../../test/browser/render';
import ApplicationActions from '../../actions/ApplicationActions';
import ServerActions from '../../actions/ServerActions';
import { type PageType, PageTypes } from '../../libs/PageTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import PushNotificationsStore from '../../stores/PushNotificationsStore';
import ServerStore from '../../stores/ServerStore';
import { CameraSettingsPage } from '../settings/SettingsPages';
import { ConfigurationPage } from './ConfigurationPage';

const { live, configuration, camerasettingspage, serversettingspage, systemsettingspage } = PageTypes;
const entry = (name: string) => page.getByRole('button', { name, exact: true });
const getHistory = () => ApplicationStore.getState().pageHistory;
const go = (...pages: PageType[]) => pages.forEach((next) => void ApplicationActions.changePage(next));

/**
 * Gives the content the whole viewport, as its layout depends on the width.
 */
const show = (content: ReactNode) => render(<div style={{ position: 'fixed', inset: 0 }}>{content}</div>);

beforeEach(forgetRun);

test.each([
  { canBeNotified: false, third: 'SECURITY INTEGRATIONS' },
  { canBeNotified: true, third: 'PUSH NOTIFICATIONS' },
])(
  'the third entry is $third where the device can be notified: $canBeNotified',
  ({ canBeNotified, third }) => {
    // Must be in place before the page is rendered, which is when the section takes hold of this
    // method.
    vi.spyOn(PushNotificationsStore, 'isOffered').mockReturnValue(canBeNotified);
    onTestFinished(() => void vi.restoreAllMocks());
    show(<ConfigurationPage />);
    const entries = page.getByRole('main').getByRole('button').elements();
    expect(entries.map((one) => one.textContent)).toEqual([
      'SERVERS',
      'CAMERA SETTINGS',
      third,
      ...(canBeNotified ? ['SECURITY INTEGRATIONS'] : []),
      'VIDEO PUSH',
      'APPLICATION',
      'SYSTEM',
    ]);
  },
);

// A tap on the description works like one on the name.
test.each([
  { tapped: 'SERVERS', next: serversettingspage },
  { tapped: 'Add, Edit, or Remove Servers', next: serversettingspage },
  { tapped: 'Alerts, Inactivity Timeout', next: systemsettingspage },
])('a tap on "$tapped" opens $next, from where the way leads back', async ({ tapped, next }) => {
  go(live, configuration);
  // Set beforehand, so that the servers case proves that opening the area clears it, and the
  // system case that other areas leave it alone.
  ServerActions.setIsMenuButton(true);
  show(<ConfigurationPage />);
  await finger.tap(page.getByText(tapped, { exact: true }).element());
  await expect.poll(getHistory).toEqual([live, configuration, next]);
  expect(ServerStore.isMenu()).toBe(next !== serversettingspage);
});

test('on a wide screen the entries stand beside an open area, which another one replaces', async () => {
  // One pixel below the width from which the entries are shown beside the area.
  await page.viewport(899, 700);
  // The tests share one viewport, so the next ones need its usual size back.
  onTestFinished(() => page.viewport(414, 896));
  go(live, configuration, camerasettingspage);
  show(<CameraSettingsPage />);
  expect(entry('SYSTEM')).not.toBeInTheDocument();

  await page.viewport(900, 700);
  await expect.element(entry('CAMERA SETTINGS')).toHaveAttribute('aria-current', 'page');
  await entry('CAMERA SETTINGS').click();
  // The area was open already, so the tap adds no second copy to the history.
  expect(getHistory()).toEqual([live, configuration, camerasettingspage]);
  await entry('SYSTEM').click();
  // The system page takes the place of the camera settings, so the way back leads to the
  // configuration and not through every area visited.
  expect(getHistory()).toEqual([live, configuration, systemsettingspage]);
});
