/*
 * Drives a PresetList in a real page with a camera whose answers are held back until the test
 * gives them. That makes the moments between request and answer visible: what stands there before,
 * what a press does when the rows change under it, and what happens once a recall is confirmed.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { middleOf, mouse } from '../../../../../test/browser/finger';
import { ptzTypes } from '../../../api-v2/head/mediaTypes';
import { LiveUserPermissions, UserPermissions } from '../../../api-v2/permissions/UserPermissions';
import { ResponseStatus } from '../../../api-v2/ResponseStatus';
import type { Camera } from '../../../api-v2/video/Camera';
import { PtzPreset } from '../../../api-v2/video/PtzPreset';
import { addSystem } from '../../address/testing/addSystem';
import { record } from '../../address/testing/record';
import { mode } from '../../core/types';
import { state } from '../../state/state';
import { cameraMoves } from '../../systems/cameraMoves';
import { PresetList } from './PresetList';

/** The list of a camera that tells its presets when it is asked to. */
function showList() {
  const system = addSystem('1', { cameras: [1] });
  const [camera] = system.cameras as [Camera];
  // The list sends a camera to a preset only if isSteerable agrees, so the rights, the PTZ type
  // and the live mode are set before any press.
  const rights = Object.assign(new LiveUserPermissions(), { base: true, ptz: true });
  system.server.passthroughPermissions = new UserPermissions(rights);
  Object.assign(camera, { ptz: true, ptzType: ptzTypes.standard });
  state.modes.main = mode.live;
  // Holds one entry for each request that is still open, oldest first.
  const answers: ((presets: PtzPreset[]) => void)[] = [];
  vi.spyOn(camera, 'getPtzPresets').mockImplementation((callback) => {
    answers.push((presets) => callback(new ResponseStatus(true), camera, presets));
  });
  const list = new PresetList();
  document.body.append(list.element);
  onTestFinished(() => {
    state.modes.main = mode.configuration;
    list.element.remove();
    vi.restoreAllMocks();
  });
  // Answers the oldest open request. The first letter serves as the id, so 'Gate' and 'Great Gate'
  // are both preset 'G' under two names, while 'Yard' is 'Y'.
  const tell = (...names: string[]) => answers.shift()?.(names.map((name) => new PtzPreset(name[0], name)));
  const names = () => [...list.element.querySelectorAll('.presetName')].map(({ textContent }) => textContent);
  return { list, steered: { panel: 0, camera }, tell, names };
}

test('the presets of a camera stand there at once, and then as somebody else has changed them', async () => {
  const { list, steered, tell, names } = showList();
  void list.show(steered);
  tell('Gate');
  await expect.poll(names).toEqual(['Gate']);

  void list.show(undefined);
  void list.show(steered);
  // Asked without polling, because the known presets must be drawn before show first waits.
  expect(names()).toEqual(['Gate']);
  tell('Great Gate', 'Yard');
  await expect.poll(names).toEqual(['Great Gate', 'Yard']);
});

test('a press on a preset sends the camera to no other one that has taken its place', async () => {
  const { list, steered, tell, names } = showList();
  const goTo = vi.spyOn(cameraMoves, 'goToPreset').mockImplementation(() => undefined);
  void list.show(steered);
  tell('Gate', 'Yard');
  await expect.poll(names).toEqual(['Gate', 'Yard']);
  void list.show(steered);
  const place = middleOf(page.getByRole('button', { name: 'Gate' }).element());
  await mouse.move(place);
  await mouse.down(place);
  // The answer comes between press and release. 'Yard' is now the first row, but as a new button,
  // so the release there makes no click on it.
  tell('Yard');
  await expect.poll(names).toEqual(['Yard']);
  await mouse.up(place);
  expect(goTo).not.toHaveBeenCalled();
  await page.getByRole('button', { name: 'Yard' }).click();
  expect(goTo).toHaveBeenCalledExactlyOnceWith(steered.camera, 'Y');
});

test('where a preset has led is shown once the camera has been told', async () => {
  const { list, steered, tell, names } = showList();
  const recall = vi.spyOn(steered.camera, 'recallPtzPreset').mockReturnValue();
  const shown = record('loadFramePanel');
  void list.show(steered);
  tell('Gate');
  await expect.poll(names).toEqual(['Gate']);
  await page.getByRole('button', { name: 'Gate' }).click();
  expect(shown).toEqual([]);
  // The second argument of the recall is its callback. Calling it plays the camera's success, and
  // only then may the panel be asked to load its frame.
  recall.mock.lastCall?.[1]?.(new ResponseStatus(true));
  await expect.poll(() => shown).toEqual([['loadFramePanel', 0]]);
});
