/*
 * Checks what becomes of a screen whose address names a system that isn't listed yet: what its
 * panel says meanwhile, and when the user is asked to log in. `open` writes the screen into an
 * address and restores it, and its `listLate` has the system appear at the moment that a test
 * chooses. The mode and the panels outlive a single test, and so `open` sets the mode before it
 * restores.
 */
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { Camera } from '../../api-v2/video/Camera';
import { publish } from '../core/bus';
import { layouts } from '../core/layouts';
import { mode, panelItem } from '../core/types';
import { getLiveWish } from '../items/wish/LiveWish';
import { PanelManager } from '../panels/PanelManager';
import { logOut } from '../systems/logOut';
import { StateManager } from '../systems/StateManager';
import { AddressRestore } from './AddressRestore';
import { CurrentScreen } from './CurrentScreen';
import type { LiveScreen, SearchScreen } from './Screen';
import { addSystem } from './testing/addSystem';
import { record } from './testing/record';
import { writeAddress } from './writeAddress';

// The panels live as long as the page, so all tests share them.
const { currentHashInfo } = new CurrentScreen(() => {});
new StateManager();
const container = document.createElement('div');
document.body.append(container);
new PanelManager({ container });

const items = [{ panel: 0, systemId: 'late', itemId: 5, kind: panelItem.camera }];
const [layout] = layouts;
const live: LiveScreen = { mode: 'live', sidebar: 'cameras', layout, items };
const search: SearchScreen = {
  mode: 'search',
  layout,
  items,
  audioInputs: [],
  searchMode: 'timeline',
  span: { start: Date.UTC(2026, 4, 12, 9), end: Date.UTC(2026, 4, 12, 10) },
};

beforeEach(() => onTestFinished(() => getLiveWish().end()));

/** Opens an address while one system is there, which allows everything, and the one that the address names isn't listed yet. */
async function open(screen: LiveScreen | SearchScreen) {
  const there = addSystem('there', { cameras: [1] });
  // `start` postpones a screen whose mode differs from the current one, and that is still the mode
  // of the test before: a search opened after a live test would wait.
  publish('modeChange', screen.mode);
  const restoring = new AddressRestore(writeAddress(screen), currentHashInfo, () => {});
  await restoring.start();
  const asked = record('displayLoginCredentialsDialog');
  /** The web service lists the system, which wants a password. */
  const listLate = () => {
    const late = addSystem('late', { progress: 'idle' });
    late.server.loginRequired = true;
    restoring.connect();
    return late;
  };
  return { there, restoring, asked, listLate };
}

const said = () => container.children[0]?.textContent.replace(/\p{Co}/gu, '').trim();

test.each([live, search])(
  'a $mode panel says that its system is missing, which is connected as soon as it is listed, and never again by itself',
  async (screen) => {
    const { restoring, asked, listLate } = await open(screen);
    if (screen.mode === 'search') publish('searchModeChanged', 'timeline');
    expect(said()).toBe('Not Connected.');
    const late = listLate();
    expect(asked).toHaveLength(1);
    // The first `connect` has put this record into `#known`, so the next one finds nothing added
    // and asks nobody.
    logOut(late);
    restoring.connect(); // the web service has restarted, and lists all systems anew
    expect(asked).toHaveLength(1);
  },
);

test('a system that is listed after the user has filled its panels is left alone', async () => {
  const { there, asked, listLate } = await open(live);
  // Panel 0 was the only one that waited for `late`; once it is filled, nothing on the screen
  // needs that system.
  publish('attachItemPanel', 0, there.cameras[0] ?? new Camera(there.server, 1));
  listLate();
  expect(asked).toEqual([]);
});

test('a system that is listed while the user has gone from its search to live video asks for its log-in once they are back', async () => {
  const { asked, listLate } = await open(search);
  publish('modeChange', mode.live);
  // `AddressRestore` answers a mode change in a microtask, which has to run before the system is
  // listed.
  await Promise.resolve();
  // In live mode `connect` returns before it notes the system as known, which is why it still
  // counts as new after the change back.
  listLate();
  expect(asked).toEqual([]);
  publish('modeChange', mode.search);
  await Promise.resolve();
  expect(asked).not.toEqual([]);
});

test('a system that the user has disconnected in another mode stays so once they are back', async () => {
  const { asked, listLate } = await open(search);
  publish('modeChange', mode.live);
  await Promise.resolve();
  // Here it is the log-out that makes the system known, as `connect` does nothing in live mode.
  // Back in the search, it no longer counts as added.
  logOut(listLate());
  publish('modeChange', mode.search);
  await Promise.resolve();
  expect(asked).toEqual([]);
});
