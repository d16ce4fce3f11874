/*
 * Drives the drawer in a browser and checks what taps, a swipe, the keyboard and a resting mouse
 * do to it and to the stores. The stores are shared between the tests, so they are reset before
 * each one; a test then sets the page and the permissions it needs, mounts the drawer and opens it
 * by an action or by the mouse. Results are read from the page where the user would see them, and
 * from the stores where the page history or the end of a search matters. The tests of the left
 * edge run on fake timers, so they decide to the millisecond how long the mouse rests.
 */
import { StrictMode } from 'react';
import { flushSync } from 'react-dom';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { addService } from '../../../../test/browser/addService';
import { startDemo } from '../../../../test/browser/demo';
import { enlargeText } from '../../../../test/browser/enlargeText';
import { finger } from '../../../../test/browser/finger';
import { allow } from '../../../../test/browser/knownRecorders';
import { render } from '../../../../test/browser/render';
import ApplicationActions from '../actions/ApplicationActions';
import PanelActions from '../actions/PanelActions';
import SearchActions from '../actions/SearchActions';
import SystemAlertsActions from '../actions/SystemAlertsActions';
import { MessageDialog } from '../common/components/MessageDialog';
import { useHold } from '../common/gestures/useHold';
import { type PageType, PageTypes } from '../libs/PageTypes';
import { UxConstants } from '../libs/UxConstants';
import { ServiceInitializer } from '../monitors/startup/ServiceInitializer';
import ApplicationStore from '../stores/ApplicationStore';
import PanelStore from '../stores/PanelStore';
import SearchStore from '../stores/SearchStore';
import ServerStore from '../stores/ServerStore';
import { Camera } from '../types/Camera';
import { Permission } from '../types/Permission';
import { NavigationDrawer } from './NavigationDrawer';
import { NavigationDrawerItem } from './NavigationDrawerItem';

const { live, cameras, configuration, search, searchSelection, servers, systemAlerts } = PageTypes;
const drawer = page.getByRole('dialog', { name: 'Main menu' });
const button = (name: string) => page.getByRole('button', { name, exact: true });
/**
 * The getter itself, not its result: each call reads the present state, so `expect.poll` can take
 * it as it is.
 */
const isShown = ApplicationStore.getNavigationDrawerState;
const allowAll = () => allow(Permission.live.base, Permission.live.cameras, Permission.search.base);

function mount() {
  render(
    <StrictMode>
      <input aria-label="Address" />
      <MessageDialog />
      <NavigationDrawer />
    </StrictMode>,
  );
}

/** Waits until the panel stands still, so that a finger finds what it aims at. */
async function open() {
  // `flushSync` has React draw the change before the next line asks for the animations; otherwise
  // the list could still be empty and nothing would be waited for.
  flushSync(() => ApplicationActions.showNavigationDrawer(true));
  // `finished` rejects when an animation is cancelled, which is no failure here. An animation
  // without an end would keep this waiting forever.
  await Promise.all(document.getAnimations().map(({ finished }) => finished.catch(() => {})));
}

beforeEach(() => {
  ApplicationActions.resetAllData();
  SystemAlertsActions.dismissWhatsNewAlert(); // every installation begins with one
});

test('the entries follow the permissions, and the search is marked while it plays', async () => {
  // Reads the rows in document order, so the comparison below checks the order of the entries as
  // well as their presence.
  const getRows = () =>
    [...document.querySelectorAll('nav li > * > :first-child')].map((row) => row.lastChild?.textContent);
  ApplicationActions.changePage(search);
  mount();
  await open();
  await expect.element(button('Configuration')).toBeVisible();
  expect(getRows()).not.toContain('Live');

  // The permissions arrive while the drawer is already open, so the rows have to follow by
  // themselves; hence the poll.
  allowAll();
  await expect.poll(() => getRows().slice(0, 3)).toEqual(['Live', 'Cameras', 'Search']);
  // Comparing the whole list also proves that no second row is marked. The current page is
  // `search`, yet the marked entry is the one of `searchSelection`.
  expect([...document.querySelectorAll('[aria-current="page"]')]).toEqual([button('Search').element()]);
});

test('the header grows with large text, and the entries stay below it', async () => {
  enlargeText(2);
  allowAll();
  mount();
  await open();
  // The lower edge of this button stands for that of the header: an entry that begins above it
  // would lie under the header.
  const { bottom } = button('Manage Servers').element().getBoundingClientRect();
  expect(button('Live').element().getBoundingClientRect().top).toBeGreaterThanOrEqual(bottom);
});

test('the header counts connected recorders and alerts while the drawer is open', async () => {
  const demo = await startDemo({ recorders: ['warehouse', 'northGate'] });
  mount();
  await open();
  await expect.element(drawer.getByText('0 Servers Connected')).toBeVisible();
  await expect.element(button('System alerts: 0')).toBeVisible();

  const serverDefaults = {
    useCredentials: true,
    username: 'operator',
    password: 'pä ss&1',
    enableAllServers: true,
  };
  const service = addService(demo.url, { serverDefaults });
  // The drawer is mounted already and takes no props, so the new numbers can reach it only through
  // the stores.
  render(<ServiceInitializer service={service} />);
  await expect.element(drawer.getByText('2 Servers Connected')).toBeVisible();
  await expect.element(button('System alerts: 1')).toBeVisible(); // the web service is out of date
  // Going from 1 to 2 shows that this alert is counted beside the earlier one and doesn't replace
  // it.
  SystemAlertsActions.addConfigAlert({ service, description: 'Unable to connect.' });
  await expect.element(button('System alerts: 2')).toBeVisible();
});

// `way` is the whole page history after the tap, oldest first: starting on `search` already gives
// [searchSelection, search], as the row for 'Other' shows. `ends` names what the tap has cleared,
// the search, the selection on the live page or both; an empty text means that both are still
// there.
test.each<{ from: PageType; tap: string; isLiveFilled?: boolean; way: PageType[]; ends: string }>([
  { from: search, tap: 'Configuration', way: [searchSelection, configuration], ends: 'search selection' },
  { from: search, tap: 'Search', way: [searchSelection], ends: 'search selection' },
  { from: searchSelection, tap: 'Search', way: [searchSelection], ends: 'search selection' }, // a search goes on below it
  { from: search, tap: 'Cameras', way: [searchSelection, cameras], ends: 'search selection' },
  { from: search, tap: 'Cameras', isLiveFilled: true, way: [live, cameras], ends: 'search selection' },
  { from: live, tap: 'Cameras', way: [live, cameras], ends: 'search selection' },
  { from: live, tap: 'Live', way: [live], ends: 'search selection' },
  { from: search, tap: 'Other', way: [searchSelection, search], ends: 'selection' },
  { from: search, tap: 'Manage Servers', way: [searchSelection, search, servers], ends: '' },
  { from: live, tap: 'System alerts: 0', way: [live, systemAlerts], ends: '' },
  { from: systemAlerts, tap: 'System alerts: 0', way: [systemAlerts], ends: '' },
  { from: live, tap: '0 Servers Connected', way: [live], ends: '' },
  { from: live, tap: 'Close', way: [live], ends: '' },
])(
  'on $from a tap on $tap closes the drawer and leads to $way',
  async ({ from, tap, isLiveFilled, way, ends }) => {
    allowAll();
    ApplicationActions.changePage(from);
    SearchActions.getSearch({ items: [new Camera()], start: new Date(), end: new Date() });
    PanelActions.setSelection({ id: live, selectionId: 'search' });
    // What the live page holds decides where the way back leads: 'Cameras' tapped on `search`
    // gives [searchSelection, cameras] with an empty live page, but [live, cameras] with a camera
    // in slot 0.
    PanelActions.setCameras({ id: live, cameras: isLiveFilled ? [{ camera: new Camera(), slot: 0 }] : [] });
    mount();
    await open();

    // 'Other' and '0 Servers Connected' are no buttons and are found by their text. For a real
    // button both locators can match, the button and the text inside it, so the first is taken.
    await button(tap)
      .or(drawer.getByText(tap, { exact: true }))
      .first()
      .click();

    expect(isShown()).toBe(false);
    expect(ApplicationStore.getState().pageHistory).toEqual(way);
    expect(ServerStore.isMenu()).toBe(tap === 'Manage Servers');
    // Each place holds its word or `false`, and the filter drops the latter. The order is fixed,
    // so both together always read 'search selection'.
    const ended = [
      !SearchStore.getItems().length && 'search',
      !PanelStore.getSelections(live).length && 'selection',
    ];
    expect(ended.filter(Boolean).join(' ')).toBe(ends);
  },
);

test('a swipe to the left over an entry closes the drawer and opens nothing', async () => {
  ApplicationActions.changePage(live);
  mount();
  await open();
  await expect.element(button('Configuration')).toBeVisible();
  await finger.drag(button('Configuration').element(), { x: -120, y: 0 });
  await expect.poll(isShown).toBe(false);
  // The drag began on an entry; had it also counted as a tap, the page would now be
  // `configuration`.
  expect(ApplicationStore.getCurrentPageInfo().pageId).toBe(live);
});

test('the keyboard is held inside while the drawer is shown, and finds nothing of it otherwise', async () => {
  mount();
  const field = page.getByRole('textbox');
  await field.click();
  await open();
  await expect.element(drawer).toHaveFocus();
  // Puts the focus outside on purpose: the next Tab must still land on the first button of the
  // drawer.
  field.element().focus();
  await userEvent.tab();
  await expect.element(button('Manage Servers')).toHaveFocus();
  // Fetched while the drawer is shown, because a closed drawer is inert and its buttons can no
  // longer be found by their role.
  const entry = button('Configuration').element();

  await userEvent.keyboard('{Escape}');
  await expect.element(field).toHaveFocus();
  // Focusing an inert element does nothing, so the focus stays in the field to which Escape has
  // returned it.
  entry.focus();
  await expect.element(field).toHaveFocus();
});

test('a dialog that opens beneath the drawer waits for its turn', async () => {
  mount();
  await open();
  flushSync(() => ApplicationActions.showMessageDialog({ message: 'Delete?' }));
  await expect.element(drawer).toHaveFocus();

  // One Escape closes the drawer alone; the message stays open and gets the focus only now.
  await userEvent.keyboard('{Escape}');
  expect(isShown()).toBe(false);
  await expect.element(page.getByRole('dialog').filter({ hasText: 'Delete?' })).toHaveFocus();
});

test('a heading that began without children shows the first one that comes', async () => {
  const heading = (...names: string[]) => (
    <NavigationDrawerItem id="liveviews" name="Live Views" onTap={() => {}}>
      {names.map((name) => (
        <NavigationDrawerItem key={name} id="views" name={name} onTap={() => {}} />
      ))}
    </NavigationDrawerItem>
  );
  // Without names the children are an empty list, not `undefined`, so the item is a heading from
  // the start. The poll waits for the stored `false`, since the item writes it deferred; only then
  // does the redraw test the change to `true`.
  const { redraw } = render(heading());
  await expect.poll(() => ApplicationStore.getNavigationDrawerItemExpand('liveviews')).toBe(false);
  redraw(heading('Views'));
  await expect.element(page.getByRole('list', { name: 'Live Views' }).getByRole('button')).toBeVisible();
});

test('a mouse opens the drawer only by resting on the edge, where its clicks go to what lies there', async () => {
  const onClick = vi.fn();
  render(
    <>
      <button
        type="button"
        style={{ position: 'fixed', inset: '0 auto auto 0', width: 48, height: 200 }}
        onClick={onClick}
      >
        Back
      </button>
      <NavigationDrawer />
    </>,
  );
  const restAt = await takeMouse();
  await button('Back').click({ position: { x: 4, y: 100 } });
  // Each rest is one millisecond too short, but together they last far longer than the limit, so
  // the drawer would open here if the time of one rest were carried over to the next.
  for (const x of [5, 100, 4, 5, 100, 4]) await restAt(x, UxConstants.timeout.fast - 1);
  expect([onClick.mock.calls.length, isShown()]).toEqual([1, false]);
  // Completes the last rest, the one at 4 pixels.
  vi.advanceTimersByTime(1);
  expect(isShown()).toBe(true);
});

/**
 * A button to be held down. Its handler does nothing, as the test needs only the hold itself.
 */
const Talk = () => (
  <button type="button" {...useHold({ onPress: () => {} }).holdProps}>
    Talk
  </button>
);

test('a mouse that was pushed aside opens no drawer over who types, or holds a key to talk', async () => {
  render(
    <>
      <input type="text" aria-label="Address" />
      <Talk />
      <NavigationDrawer />
    </>,
  );
  const restAt = await takeMouse();
  // Leaves the edge first, so that the mouse arrives there anew, then rests for the full time,
  // which opens the drawer unless something forbids it.
  const pushAside = async () => {
    await restAt(100, 0);
    await restAt(4, UxConstants.timeout.fast);
    return isShown();
  };

  await page.getByRole('textbox').click();
  expect(await pushAside()).toBe(false);
  // Takes the focus out of the text field, so that from here on only the held key can keep the
  // drawer closed.
  button('Talk').element().focus();
  // `{Enter>}` presses the key without letting go; `{/Enter}` below releases it.
  await userEvent.keyboard('{Enter>}');
  expect(await pushAside()).toBe(false);
  await userEvent.keyboard('{/Enter}');
  // The focus is still on the button and only the key is up, so it was the hold that kept the
  // drawer closed.
  expect(await pushAside()).toBe(true);
});

/** Moves the mouse into the window. The returned function has it rest at some pixels from the left, for milliseconds. */
async function takeMouse() {
  const moveTo = (x: number) => userEvent.hover(document.body, { position: { x, y: 100 }, force: true });
  await moveTo(100);
  // Only these two functions are replaced, so dates and animation frames go on as usual. The
  // restoring is registered at once and runs even if the test fails.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  return async (x: number, milliseconds: number) => {
    // The move comes first, so that a timer it starts is already there when the time is advanced.
    await moveTo(x);
    vi.advanceTimersByTime(milliseconds);
  };
}
