/*
 * Checks what quick replay hands to window.open, which is replaced by a spy so that no window
 * appears. The tests fill the shared state with cameras of two systems, call openQuickReplay, and
 * take the address and the window features apart again. State that a test changes beyond the
 * panels is put back when it ends, since the tests share one page and one settings object.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { Layout } from '../../api-v2/video/Layout';
import { layouts } from '../core/layouts';
import { mode, quickReplay } from '../core/types';
import { state } from '../state/state';
import { openQuickReplay } from './openQuickReplay';
import { readAddress } from './readAddress';
import { addSystem } from './testing/addSystem';

const range = { startTime: Date.UTC(2026, 4, 12, 9), endTime: Date.UTC(2026, 4, 12, 10) };

/**
 * Returning null is what a browser does when it blocks a window, so the step that names the opened
 * window isn't run here.
 */
const open = vi.spyOn(window, 'open').mockReturnValue(null);
beforeEach(() => open.mockClear());

/** Four panels, with cameras of two systems. */
function showCameras(layout = layouts[1]) {
  // Both systems have a camera 5, so a replay that looked at the camera's id alone would pick up
  // the wrong one.
  const [one, other] = [addSystem('1', { cameras: [5, 6] }), addSystem('2', { cameras: [5] })];
  const shown = [one.cameras[0], other.cameras[0], one.cameras[1]];
  Object.assign(state.currentPanelItems, { layout, items: [...shown, -1] });
}

/** What was opened: the hash as text, and the features of the window. */
function readOpened() {
  // If nothing was opened, the address becomes the text "undefined" and the check of the path
  // fails.
  const [address, , features] = open.mock.lastCall ?? [];
  const [path, hash = ''] = `${address}`.split('#');
  expect(path).toBe(location.origin + location.pathname);
  return { hash: atob(hash), features: new URLSearchParams(features?.replaceAll(',', '&')) };
}

test('all cameras of a system keep their panels, in the middle of the screen', () => {
  showCameras();
  openQuickReplay('views', quickReplay.layout, mode.live, undefined, '1');
  const { hash, features } = readOpened();
  expect(hash).toBe(
    '{"l":1,"sb":2,"m":1,"items":[{"p":0,"s":"1","i":5,"t":1},{"p":2,"s":"1","i":6,"t":1}],"er":1}',
  );
  // For live mode the height is 480 + 68 - 48 = 500. The top is rounded to whole pixels, hence the
  // tolerance.
  const middle = Number(features.get('top')) + Number(features.get('height')) / 2;
  expect(Math.abs(middle - screen.height / 2)).toBeLessThanOrEqual(1);
});

test('the layout of a stored view goes along', () => {
  const { name, width, height, length, slots } = layouts[1] as Layout;
  showCameras(new Layout(name, width, height, length, slots));
  openQuickReplay('views', quickReplay.layout, mode.live, undefined, '1');
  const address = new URL(`${open.mock.lastCall?.[0]}`, location.href);
  expect(readAddress(address.hash.slice(1))).toMatchObject({
    layout: { width, height, slots },
    items: [{}, {}],
  });
});

test('one camera is searched beside its panel: at the right where the left has no room', () => {
  // The panel ends at 10 + 300 = 310, and a search window is 800 wide, so it can't stand to the
  // left.
  state.currentPanelItems.dimensions = [{ top: 0, left: 10, width: 300, height: 200 }];
  onTestFinished(() => {
    state.currentPanelItems.dimensions = [];
  });
  showCameras();
  openQuickReplay('views', quickReplay.video, mode.search, 0, undefined, range);
  const { hash, features } = readOpened();
  expect(hash).toBe(
    `{"l":0,"z":0,"sb":1,"m":2,"items":[{"p":0,"s":"1","i":5,"t":1}],` +
      `"st":${range.startTime},"et":${range.endTime},"sm":1,"er":1}`,
  );
  expect(Number(features.get('left'))).toBeGreaterThanOrEqual(window.screenX + 310);
});

test('whoever prefers tabs gets one', () => {
  const { quickReplay: settings } = state.localStorageInfo.settings;
  Object.assign(settings, { newTab: true, newWindow: false });
  onTestFinished(() => void Object.assign(settings, { newTab: false, newWindow: true }));
  showCameras();
  openQuickReplay('views', quickReplay.layout, mode.live, undefined, '2');
  // Without a features text the browser opens a tab instead of a window.
  expect(open).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('#'), '_blank', undefined);
});

test('a client that a proxy also serves below "//" opens itself, and no other host', () => {
  const { href, origin } = location;
  history.replaceState(null, '', `${origin}//advanced.web`);
  onTestFinished(() => history.replaceState(null, '', href));
  showCameras();
  openQuickReplay('views', quickReplay.layout, mode.live, undefined, '1');
  // Resolving against the current page, as a browser does, would turn a bare "//advanced.web" into
  // a host name.
  expect(new URL(`${open.mock.lastCall?.[0]}`, location.href).origin).toBe(origin);
});
