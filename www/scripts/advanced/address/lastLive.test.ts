/*
 * Runs the real managers on one page and checks which changes add a step to the browser's history,
 * what is kept for the next visit, and how the last live screen returns. Changes made inside a
 * click stand for the user's own; those published directly stand for what they are only shown.
 * Since the managers and the page's storage outlive a test, each test starts from live mode with
 * four emptied panels, and must wait for the address to be written before it looks at the outcome.
 */
import { beforeAll, beforeEach, expect, onTestFinished, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { Camera } from '../../api-v2/video/Camera';
import { View } from '../../api-v2/video/View';
import { ViewSlotItem } from '../../api-v2/video/viewItems';
import { publish } from '../core/bus';
import { layouts } from '../core/layouts';
import type { SystemRecord } from '../core/records';
import { mode } from '../core/types';
import { getLiveWish } from '../items/wish/LiveWish';
import { PanelManager } from '../panels/PanelManager';
import { state } from '../state/state';
import { emptyStorage } from '../systems/emptyStorage';
import { LIVE_SCREEN, readList } from '../systems/localStore';
import { logOut } from '../systems/logOut';
import { beginStep } from '../systems/progress';
import { StateManager } from '../systems/StateManager';
import { HashController } from './HashController';
import { awaitLastLive } from './lastLive';
import { readAddress } from './readAddress';
import { addSystem } from './testing/addSystem';
import { record } from './testing/record';

// All of them live as long as the page, so all tests share them.
new StateManager();
const container = document.createElement('div');
const button = document.createElement('button');
document.body.append(container, button);
new PanelManager({ container });
new HashController();

const [, four, six] = layouts;
let depot: SystemRecord;

// The returned function runs after the last test and puts the page's own address back without
// adding a step to the history.
beforeAll(() => {
  const before = location.href;
  publish('parseUrlHash');
  return () => history.replaceState(history.state, '', before);
});

beforeEach(async () => {
  depot = addSystem('1', { cameras: [5, 6, 7] });
  publish('modeChange', mode.live);
  if (four) publish('changePanelLayout', four);
  for (const panel of [0, 1, 2, 3]) publish('detachItemPanel', panel);
  // Lets the writes caused by this set-up finish, so that they don't fall into what a test counts.
  await written();
  onTestFinished(() => {
    getLiveWish().end();
    publish('sideBarChange', 'cameras');
    localStorage.removeItem(LIVE_SCREEN);
    sessionStorage.removeItem(LIVE_SCREEN);
  });
});

/** The address is written by a timer that was set before this one. */
const written = () => new Promise((resolve) => setTimeout(resolve));

async function press(act: () => void): Promise<void> {
  button.onclick = act;
  await userEvent.click(button);
  await written();
}

/**
 * The panel's number also picks the camera: panel 0 gets the first of the depot. Panel 3 has none
 * and gets -1, which stands for an empty panel.
 */
const show = (...panels: number[]) => {
  for (const panel of panels) publish('attachItemPanel', panel, depot.cameras[panel] ?? -1);
};

const stored = () => readAddress(`${readList(LIVE_SCREEN)[0]}`);

// In the last case, the arguments after the delay go to show, so panels 0 and 1 are filled by a
// timer, when the click is over. One camera in an empty panel replaces nothing, whereas two
// changed panels count as a new screen.
test.each([
  { stroke: 'another mode', entries: 1, act: () => publish('modeChange', mode.search) },
  { stroke: 'another layout', entries: 1, act: () => six && publish('changePanelLayout', six) },
  { stroke: 'several cameras at once', entries: 1, act: () => show(0, 1) },
  { stroke: 'one camera', entries: 0, act: () => show(0) },
  { stroke: 'a press after which a system brings several', entries: 0, act: () => setTimeout(show, 0, 0, 1) },
])('of $stroke, "Back" undoes $entries', async ({ entries, act }) => {
  const before = history.length;
  await press(act);
  // The delayed case may fill its panels only while press is waiting, so the write that follows
  // needs another turn.
  await written();
  expect(history.length - before).toBe(entries);
});

test('the next visit begins with what the user has arranged, whoever logs out, and not with what they were only shown', async () => {
  show(0, 1);
  await written();
  expect(stored()).toBeUndefined();
  // One press makes the whole screen the user's, so panels 0 and 1 are stored along with panel 2.
  await press(() => show(2));
  const items = [0, 1, 2].map((panel) => ({ panel, itemId: depot.cameras[panel]?.id }));
  expect(stored()).toMatchObject({ items });
  // Taken after the press, so that only a step added by logging out would show.
  const steps = history.length;
  await press(() => logOut(depot));
  emptyStorage();
  expect(stored()).toMatchObject({ items });
  expect(history.length).toBe(steps);
});

test('what the user has arranged stays theirs when a late system brings its cameras, be their ids numbers or texts', async () => {
  const late = addSystem('2', { progress: 'loading' });
  // The slot names the camera by the text '8', while the system later lists it under the number 8.
  // A comparison as JSON tells these apart.
  const items = [new ViewSlotItem('8', null, Camera, 0, null, '2')];
  await press(() => getLiveWish().show(new View('', null, items, four?.length, four)));
  late.cameras = [new Camera(late.server, 8)];
  beginStep(late, 'loaded');
  await written();
  // A zoom rearranges nothing by itself, so it reaches the stored screen only if that still counts
  // as the user's after the late camera has come.
  await press(() => publish('zoomPanel', 0));
  expect(stored()).toMatchObject({ items: [{ itemId: 8 }], zoomedPanel: 0 });
});

test('the last live screen comes back with live mode, and asks nobody for a password', async () => {
  const { cameras } = depot;
  show(0, 1);
  publish('sideBarChange', 'maps');
  await written();
  logOut(depot);
  // Recording starts after the sidebar was changed and the system logged out, so the list holds
  // only what the return to live mode causes.
  const asked = record('displayLoginCredentialsDialog', 'changeSideBar');
  depot.server.loginRequired = true;
  publish('modeChange', mode.search);
  // Has to come before live mode does, because it subscribes to that very change.
  awaitLastLive();
  publish('modeChange', mode.live);
  // The sidebar follows in a microtask, hence the polling. The exact list also proves that no
  // log-in dialog was asked for.
  await expect.poll(() => asked).toEqual([['changeSideBar', 'maps']]);
  expect(container.children[1]?.textContent).toContain('Log in to System 1');
  // Puts back the same camera objects that were taken before logging out, so the panels can be
  // compared with them.
  depot.cameras = cameras;
  beginStep(depot, 'loaded');
  expect(state.currentPanelItems.items).toEqual([cameras[0], cameras[1], -1, -1]);
});
