/*
 * Runs `HashController` against the real address and history of the test page. The first test
 * follows the address through live, search and live again while the recorder behind one id
 * changes; the second checks that a replay's window opens synchronously.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { ServerDetailInfo } from '../../api-v2/server/ServerDetailInfo';
import { publish } from '../core/bus';
import { layouts } from '../core/layouts';
import { mode, quickReplay } from '../core/types';
import { state } from '../state/state';
import { StateManager } from '../systems/StateManager';
import { HashController } from './HashController';
import { addSystem } from './testing/addSystem';

new StateManager();

test('the address of live video goes on naming its recorder after a look at the search, though another one has the id by now', async () => {
  const before = location.href;
  onTestFinished(() => history.replaceState(history.state, '', before));
  const { server, cameras } = addSystem('1', { cameras: [5] });
  const tellSerial = (serialNo: string) => {
    server.detailInfo = Object.assign(new ServerDetailInfo(), { serialNo });
  };
  tellSerial('A');
  Object.assign(state.currentPanelItems, { layout: layouts[0], items: cameras });
  const address = () => atob(location.hash.slice(1));
  new HashController();
  // Until this is published, the page counts as `awaited` and nothing is written to its address.
  publish('parseUrlHash');
  publish('modeChange', mode.live);
  // The address is written in a timeout after the change, so it has to be polled.
  await expect.poll(address).toContain('"A"');
  const live = address();

  tellSerial('B');
  Object.assign(state.currentPanelItems, { items: [-1] });
  publish('modeChange', mode.search);
  await expect.poll(address).not.toBe(live);
  const search = address();
  Object.assign(state.currentPanelItems, { items: cameras });
  publish('modeChange', mode.live);
  await expect.poll(address).not.toBe(search);
  // The screen last written for live mode is handed on when live mode is written again, and so
  // serial number A outlasts B.
  expect(address()).toBe(live);
});

test('the window of a replay opens in the task of the click, since Safari blocks any that comes later', () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  onTestFinished(() => open.mockRestore());
  new HashController();
  publish('quickReplayHash', quickReplay.video, mode.live, 0, undefined);
  // Nothing is awaited before this line, so a window opened in a later task would fail the test.
  expect(open).toHaveBeenCalled();
});
