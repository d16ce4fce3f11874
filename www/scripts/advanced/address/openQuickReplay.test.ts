import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { layouts } from '../core/layouts';
import { mode, quickReplay } from '../core/types';
import { state } from '../state/state';
import { openQuickReplay } from './openQuickReplay';
import { addSystem } from './testing/addSystem';

const range = { startTime: Date.UTC(2026, 4, 12, 9), endTime: Date.UTC(2026, 4, 12, 10) };

const open = vi.spyOn(window, 'open').mockReturnValue(null);
beforeEach(() => open.mockClear());

/** A layout of four panels, with cameras of two systems. */
function showCameras() {
  const [one, other] = [addSystem('1', { cameras: [5, 6] }), addSystem('2', { cameras: [5] })];
  const shown = [one.cameras[0], other.cameras[0], one.cameras[1]];
  const panels = new Map(shown.flatMap((camera, panel) => (camera ? [[panel, camera] as const] : [])));
  const search = { searchMode: 'timeline', searchCameras: [], searchAudioInputs: [] } as const;
  return { sidebar: 'views', layout: layouts[1], panels, ...search } as const;
}

/** What was opened: the hash as text, and the features of the window. */
function readOpened() {
  const [address, , features] = open.mock.lastCall ?? [];
  const [path, hash = ''] = `${address}`.split('#');
  expect(path).toBe(location.pathname);
  return { hash: atob(hash), features: new URLSearchParams(features?.replaceAll(',', '&')) };
}

test('all cameras of a system keep their panels, in the middle of the screen', () => {
  openQuickReplay(showCameras(), quickReplay.layout, mode.live, undefined, '1');
  const { hash, features } = readOpened();
  expect(hash).toBe(
    '{"l":1,"sb":2,"m":1,"items":[{"p":0,"s":"1","i":5,"t":1},{"p":2,"s":"1","i":6,"t":1}],"er":1}',
  );
  const middle = Number(features.get('top')) + Number(features.get('height')) / 2;
  expect(Math.abs(middle - screen.height / 2)).toBeLessThanOrEqual(1);
});

test('one camera is searched beside its panel: at the right where the left has no room', () => {
  state.currentPanelItems.dimensions = [{ top: 0, left: 10, width: 300, height: 200 }];
  onTestFinished(() => {
    state.currentPanelItems.dimensions = [];
  });
  openQuickReplay(showCameras(), quickReplay.video, mode.search, 0, undefined, range);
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
  openQuickReplay(showCameras(), quickReplay.layout, mode.live, undefined, '2');
  expect(open).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('#'), '_blank', undefined);
});
