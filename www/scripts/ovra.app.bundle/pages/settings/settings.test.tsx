import type { ReactNode } from 'react';
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { addService } from '../../../../../test/browser/addService';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { finger, middleOf } from '../../../../../test/browser/finger';
import { forgetRun } from '../../../../../test/browser/forgetRun';
import { render } from '../../../../../test/browser/render';
import ApplicationActions from '../../actions/ApplicationActions';
import ServerActions from '../../actions/ServerActions';
import SettingsActions from '../../actions/SettingsActions';
import { OemContent } from '../../libs/OemContent';
import { PageTypes } from '../../libs/PageTypes';
import { SleepMonitor } from '../../monitors/SleepMonitor';
import ApplicationStore from '../../stores/ApplicationStore';
import store from '../../stores/container';
import { deleteWebService } from '../../stores/container/service';
import { getAlertsSettings, usageStatsEnabled } from '../../stores/container/settings';
import ServerStore from '../../stores/ServerStore';
import SettingsStore from '../../stores/SettingsStore';
import { UsageStatistics } from './application/UsageStatistics';
import { AdvancedSettingsPage, CameraSettingsPage, SystemSettingsPage } from './SettingsPages';

const button = (name: string) => page.getByRole('button', { name, exact: true });
const getOpacity = () => SettingsStore.getPtzSettings().opacity;

const draw = (content: ReactNode) => render(<div style={{ position: 'fixed', inset: 0 }}>{content}</div>);

beforeEach(forgetRun);

test.each([
  {
    name: 'Display Camera List Thumbnails',
    description: 'Display camera thumbnails in list pages.',
    Page: CameraSettingsPage,
    get: SettingsStore.getCameraListThumbnailEnabled,
  },
  {
    name: 'Display Association Overlay',
    description: 'Display camera associations over video panels.',
    Page: CameraSettingsPage,
    get: SettingsStore.getAssociationOverlaysEnabled,
  },
  {
    name: 'Display Association Labels',
    description: 'Display camera association labels under each item.',
    Page: CameraSettingsPage,
    get: SettingsStore.getAssociationLabelsEnabled,
  },
  {
    name: "What's New",
    Page: SystemSettingsPage,
    get: () => getAlertsSettings(store.getState()).whatsNew,
  },
  {
    name: 'Web Service Updates',
    Page: SystemSettingsPage,
    get: () => getAlertsSettings(store.getState()).outOfDateWebService,
  },
  {
    name: 'Disconnect Live Streams',
    description: 'Disconnect live streams after the inactivity duration has elapsed.',
    Page: SystemSettingsPage,
    get: SettingsStore.getInactivityTimeoutEnabled,
  },
  {
    name: 'Usage Statistics',
    description: 'Toggle the collection of usage statistics.',
    Page: UsageStatistics,
    get: () => usageStatsEnabled(store.getState()),
  },
])(
  'the switch "$name" shows its setting and flips it alone',
  async ({ name, description = '', Page, get }) => {
    vi.stubEnv('DEV', false);
    onTestFinished(() => void vi.unstubAllEnvs());
    draw(<Page />);
    const toggle = page.getByRole('switch', { name });
    const states = () =>
      page
        .getByRole('switch')
        .elements()
        .map((one) => one.ariaChecked);
    const [before, statesBefore] = [get(), states()];
    expect(toggle).toHaveAccessibleDescription(description);
    expect(toggle).toHaveAttribute('aria-checked', String(before));

    await toggle.click();
    expect(get()).toBe(!before);
    await expect.element(toggle).toHaveAttribute('aria-checked', String(!before));
    expect(states().filter((state, index) => state !== statesBefore[index])).toHaveLength(1);

    forgetRun(); // changes the setting from elsewhere
    await expect.element(toggle).toHaveAttribute('aria-checked', String(before));
  },
);

test.each([
  {
    name: 'Image Quality',
    shown: '80%',
    keys: '{ArrowRight}',
    next: '90%',
    get: SettingsStore.getImageQuality,
    value: 9,
  },
  {
    name: 'Image Quality',
    shown: '80%',
    keys: '{Home}',
    next: '10%',
    get: SettingsStore.getImageQuality,
    value: 1,
  },
  {
    name: 'PTZ Controls Opacity',
    shown: '50%',
    keys: '{ArrowLeft}',
    next: '49%',
    get: getOpacity,
    value: 49,
  },
  { name: 'PTZ Controls Opacity', shown: '50%', keys: '{Home}', next: '0%', get: getOpacity, value: 0 },
])('$keys leads "$name" from $shown to $next', async ({ name, shown, keys, next, get, value }) => {
  draw(<CameraSettingsPage />);
  expect(button(name)).toHaveAccessibleDescription(shown);
  await button(name).click();
  page.getByRole('slider', { name }).element().focus();
  await userEvent.keyboard(keys);
  expect(get()).toBe(value);
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  expect(button(name)).toHaveAccessibleDescription(next);
});

test('while a handle is dragged, each value counts at once, and no other row is drawn', async () => {
  draw(<CameraSettingsPage />);
  await button('PTZ Controls Opacity').click();
  const handle = page.getByRole('slider');
  const { left, width } = handle.element().getBoundingClientRect();
  const { x, y } = middleOf(handle.element());
  const passed: number[] = [];
  onTestFinished(SettingsStore.listen(() => void passed.push(getOpacity())));
  const translate = vi.spyOn(KZ, '_'); // a row that is drawn translates its name
  onTestFinished(() => translate.mockRestore());

  await finger.down({ x, y });
  for (const share of [0.6, 0.7, 0.8, 1]) await finger.move({ x: left + width * share, y });
  await finger.up();

  expect(getOpacity()).toBe(100);
  expect(passed.length).toBeGreaterThan(2);
  expect(new Set(passed).size).toBe(passed.length);
  const drawn = new Set(translate.mock.calls.map(([text]) => text));
  expect(drawn).toContain('PTZ Controls Opacity');
  expect(drawn).not.toContain('Image Quality');
  expect(drawn).not.toContain('Display Association Labels');
});

describe('the time after which live video stops', () => {
  const field = page.getByRole('spinbutton', { name: 'Time' });
  const toggle = page.getByRole('switch', { name: 'Disconnect Live Streams' });
  const dialog = page.getByRole('dialog');
  const timeout = () => [SettingsStore.getInactivityTimeout(), SettingsStore.getInactivityTimeoutEnabled()];

  function show(minutes: number, isOn: boolean) {
    SettingsActions.updateInactivityTimeout(minutes);
    SettingsActions.setInactivityTimeoutEnabled(isOn);
    draw(<SystemSettingsPage />);
  }

  test.each([
    { minutes: 0, text: '0 Minutes' },
    { minutes: 1, text: '1 Minute' },
    { minutes: 2, text: '2 Minutes' },
  ])('reads "$text"', ({ minutes, text }) => {
    show(minutes, false);
    expect(button('Disconnect Time')).toHaveAccessibleDescription(text);
  });

  test.each([
    { typed: '5', problem: '', stored: 5 },
    { typed: '100', problem: '', stored: 100 },
    { typed: '7.9', problem: '', stored: 7 },
    { typed: '0', problem: '', stored: 0 },
    { typed: '10', problem: '', stored: undefined },
    { typed: '101', problem: '* Enter a number between 0 and 100.', stored: undefined },
    { typed: '100.5', problem: '* Enter a number between 0 and 100.', stored: undefined },
    { typed: '{Delete}', problem: '* Please enter a number.', stored: undefined },
  ])(
    'is $stored after "$typed" where it was 10, with the message "$problem"',
    async ({ typed, problem, stored }) => {
      show(10, true);
      await button('Disconnect Time').click();
      await expect.element(field).toHaveFocus();
      await userEvent.keyboard(`{Control>}a{/Control}${typed}`);
      expect(button('OK').element().ariaDisabled).toBe(stored === undefined ? 'true' : null);
      await expect.element(field).toHaveAccessibleDescription(`Minute(s) ${problem}`.trim());
      await userEvent.keyboard('{Enter}');
      expect(timeout()).toEqual([stored ?? 10, stored !== 0]);

      await userEvent.keyboard('{Escape}');
      await expect.element(dialog).not.toBeInTheDocument();
      await button('Disconnect Time').click();
      await expect.element(field).toHaveValue(stored ?? 10);
      expect(field).toHaveAccessibleDescription('Minute(s)');
    },
  );

  test.each([
    { minutes: 0, leave: () => userEvent.keyboard('5{Enter}'), end: [5, true] },
    { minutes: 0, leave: () => button('Cancel').click(), end: [0, false] },
    { minutes: 0, leave: () => userEvent.keyboard('{Escape}'), end: [0, true] },
  ])('is asked for when the timeout is switched on without one', async ({ minutes, leave, end }) => {
    show(minutes, false);
    await toggle.click();
    await expect.element(field).toHaveFocus();
    expect(button('OK')).toBeDisabled();
    await leave();
    await expect.element(dialog).not.toBeInTheDocument();
    expect(timeout()).toEqual(end);
  });

  test('is not asked for again', async () => {
    show(10, false);
    await toggle.click();
    expect(timeout()).toEqual([10, true]);
    expect(dialog).not.toBeInTheDocument();
  });
});

describe('the screen', () => {
  const rows = () => page.getByRole('button', { name: 'Prevent Sleep' }).elements().length;

  test('stays awake as soon as the user wants that', async () => {
    const phone = startFakePhone();
    draw(
      <>
        <SleepMonitor />
        <AdvancedSettingsPage />
      </>,
    );
    expect(rows()).toBe(2);
    const row = button('Prevent Sleep').first();
    expect(row).toHaveAccessibleDescription('Never');
    await row.click();
    await page.getByRole('radio', { name: 'Always' }).click();
    await expect.poll(() => phone.isKeptAwake).toBe(true);
    expect(row).toHaveAccessibleDescription('Always');
  });

  test.each([
    { where: 'in a browser', start: () => {} },
    { where: 'on a phone that lets nobody', start: () => void startFakePhone({ wakeLock: undefined }) },
  ])('cannot be kept awake $where', ({ start }) => {
    start();
    draw(<AdvancedSettingsPage />);
    expect(rows()).toBe(0);
    expect(page.getByText('Device Settings')).not.toBeInTheDocument();
  });
});

describe('the demo', () => {
  const demo = page.getByRole('button', { name: 'Demo' });
  beforeEach(() => {
    const { url } = OemContent.demo;
    OemContent.demo.url = 'http://demo.test:81';
    onTestFinished(() => void Object.assign(OemContent.demo, { url }));
  });

  test.each([
    { known: 'nothing', url: undefined, isOffered: true },
    { known: 'its address', url: 'http://demo.test:81/', isOffered: false },
    { known: 'its address without the scheme', url: 'demo.test:81', isOffered: false },
    { known: 'another port', url: 'http://demo.test/', isOffered: true },
    { known: 'the other scheme', url: 'https://demo.test:81/', isOffered: true },
    { known: 'other letters', url: 'http://Demo.test:81/', isOffered: true },
  ])('is offered on a phone that knows $known: $isOffered', ({ url, isOffered }) => {
    startFakePhone();
    if (url) addService(url);
    draw(<SystemSettingsPage />);
    expect(demo.elements()).toHaveLength(isOffered ? 1 : 0);
  });

  test('is never offered in a browser', () => {
    draw(<SystemSettingsPage />);
    expect(demo).not.toBeInTheDocument();
  });

  test('is added by a tap that leads to the servers, and offered again when it is deleted', async () => {
    startFakePhone();
    ApplicationActions.changePage(PageTypes.systemsettingspage);
    ServerActions.setIsMenuButton(true);
    draw(<SystemSettingsPage />);
    await demo.click();
    expect(ApplicationStore.getState().pageHistory.slice(-2)).toEqual(['systemsettingspage', 'servers']);
    expect(ServerStore.isMenu()).toBe(false);
    const [service] = store.getState().service.services;
    expect(service).toMatchObject({
      name: OemContent.demo.name,
      url: 'http://demo.test:81',
      auth: { enabled: false },
      serverDefaults: { useCredentials: false },
    });
    await expect.element(demo).not.toBeInTheDocument();

    store.dispatch(deleteWebService(service?.slug ?? ''));
    await expect.element(demo).toBeVisible();
  });
});
