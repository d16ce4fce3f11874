/*
 * Runs the settings pages in a browser and compares what the rows show with what the stores hold.
 * One table drives the switches, another drives the sliders by keyboard, and a last test drags a
 * handle. The stores outlive a single test, so each one starts from forgetRun, and the expected
 * numbers rest on the settings it leaves behind.
 */
import type { ReactNode } from 'react';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { finger, middleOf } from '../../../../../test/browser/finger';
import { forgetRun } from '../../../../../test/browser/forgetRun';
import { render } from '../../../../../test/browser/render';
import { stateContainer } from '../../stores/container';
import { getAlertsSettings, usageStatsEnabled } from '../../stores/container/settings';
import SettingsStore from '../../stores/SettingsStore';
import { UsageStatistics } from './application/UsageStatistics';
import { CameraSettingsPage, SystemSettingsPage } from './SettingsPages';

/**
 * The name has to match as a whole, so a row whose name merely contains the text isn't found.
 */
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
    // Alerts and usage statistics live in the state container, so they are read through selectors
    // instead of SettingsStore.
    get: () => getAlertsSettings(stateContainer.getState()).whatsNew,
  },
  {
    name: 'Web Service Updates',
    Page: SystemSettingsPage,
    get: () => getAlertsSettings(stateContainer.getState()).outOfDateWebService,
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
    get: () => usageStatsEnabled(stateContainer.getState()),
  },
])(
  'the switch "$name" shows its setting and flips it alone',
  async ({ name, description = '', Page, get }) => {
    vi.stubEnv('DEV', false);
    onTestFinished(() => void vi.unstubAllEnvs());
    draw(<Page />);
    const toggle = page.getByRole('switch', { name });
    // Takes the states of all switches on the page in order, so that they can be compared one by
    // one later.
    const states = () =>
      page
        .getByRole('switch')
        .elements()
        .map((one) => one.ariaChecked);
    // The starting value is read, not assumed, so the table needs no defaults.
    const [before, statesBefore] = [get(), states()];
    expect(toggle).toHaveAccessibleDescription(description);
    expect(toggle).toHaveAttribute('aria-checked', String(before));

    await toggle.click();
    expect(get()).toBe(!before);
    await expect.element(toggle).toHaveAttribute('aria-checked', String(!before));
    // Exactly one switch may differ from before. A row bound to its neighbour's setting would fail
    // here or at the getter above.
    expect(states().filter((state, index) => state !== statesBefore[index])).toHaveLength(1);

    forgetRun(); // changes the setting from elsewhere
    // No tap leads to this change, so it shows that the row follows the store and not just its own
    // clicks.
    await expect.element(toggle).toHaveAttribute('aria-checked', String(before));
  },
);

// shown and next are what the row displays, value is what is stored. They differ for the quality,
// where 90% is stored as 9, and agree for the opacity, where 49% is 49.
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
  // Checked while the dialog is still open: the key press alone has to store the value.
  expect(get()).toBe(value);
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  // Closing with Escape keeps the new value, and the row shows it.
  expect(button(name)).toHaveAccessibleDescription(next);
});

test('while a handle is dragged, each value counts at once, and no other row is drawn', async () => {
  draw(<CameraSettingsPage />);
  await button('PTZ Controls Opacity').click();
  const handle = page.getByRole('slider');
  const { left, width } = handle.element().getBoundingClientRect();
  const { x, y } = middleOf(handle.element());
  const passed: number[] = [];
  // listen returns the function that ends the listening, which is run when the test is over.
  onTestFinished(SettingsStore.listen(() => void passed.push(getOpacity())));
  const translate = vi.spyOn(KZ, '_'); // a row that is drawn translates its name
  onTestFinished(() => translate.mockRestore());

  // Starts in the middle of the handle, then moves along the width measured before the drag. The
  // last share, 1, is the right end and has to give 100.
  await finger.down({ x, y });
  for (const share of [0.6, 0.7, 0.8, 1]) await finger.move({ x: left + width * share, y });
  await finger.up();

  expect(getOpacity()).toBe(100);
  // More than two announcements show that values were stored along the way and not just on
  // release.
  expect(passed.length).toBeGreaterThan(2);
  // No value may be announced twice, so a set of them is as large as the list.
  expect(new Set(passed).size).toBe(passed.length);
  const drawn = new Set(translate.mock.calls.map(([text]) => text));
  // Proves that the spy sees rows being drawn. Without it, the two absences below would also hold
  // if nothing had been recorded.
  expect(drawn).toContain('PTZ Controls Opacity');
  expect(drawn).not.toContain('Image Quality');
  expect(drawn).not.toContain('Display Association Labels');
});
