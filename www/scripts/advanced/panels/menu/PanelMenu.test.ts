/*
 * Drives the panel menu in a browser page, on systems added to the shared state. The first test
 * works the menu with mouse and keyboard, then publishes messages on the bus to see which of them
 * close it. The other two open no menu: they replace a camera's getPtzPresets and count how often
 * the messages make the menu ask for presets.
 */
import { noop } from 'es-toolkit';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { userPermissions } from '../../../api-v2/head/permissionTables';
import { UserGroup, UserGroupPermissions } from '../../../api-v2/permissions/UserGroup';
import { LiveUserPermissions, UserPermissions } from '../../../api-v2/permissions/UserPermissions';
import { ResponseStatus } from '../../../api-v2/ResponseStatus';
import type { Camera } from '../../../api-v2/video/Camera';
import { PtzPreset } from '../../../api-v2/video/PtzPreset';
import { addSystem } from '../../address/testing/addSystem';
import { record } from '../../address/testing/record';
import { publish } from '../../core/bus';
import { mode } from '../../core/types';
import { state } from '../../state/state';
import { PanelMenu } from './PanelMenu';

test('a menu shows which panels it means, and closes when its own gets another item', async () => {
  await page.viewport(1000, 700);
  const [depot, mill] = ['1', '2'].map((id) => addSystem(id, { cameras: [5, 6] }));
  const [gate, yard] = depot?.cameras ?? [];
  const [door] = mill?.cameras ?? [];
  if (!gate || !yard || !door) throw new Error('There are no cameras.');
  const { base, quickReplay } = userPermissions.livePermissions;
  // Given to the first system alone. The second one still has to be listed under Layout, which the
  // ArrowDown below relies on.
  gate.server.setPassthroughGroup(
    new UserGroup('', undefined, new UserGroupPermissions([base, quickReplay])),
  );
  state.modes.main = mode.live;
  state.currentPanelItems.items = [gate, door, yard, -1];
  const panels = Array.from({ length: 4 }, (_, index) => {
    const panel = document.createElement('div');
    panel.className = 'VideoPanel';
    panel.textContent = `Panel ${index + 1}`;
    panel.style.cssText = `top: ${100 * index}px; left: 0; width: 200px; height: 100px`;
    return panel;
  });
  document.body.append(...panels);
  onTestFinished(() => {
    for (const panel of panels) panel.remove();
    state.currentPanelItems.items = [];
  });
  // The panels have to be in the document by now, since the constructor looks them up once and
  // attaches a menu to each it finds.
  new PanelMenu({ selector: '.VideoPanel' });
  const seen = record('changePlayState');
  const entry = (name: string) => page.getByRole('menuitem', { name, exact: true });
  const meant = () => panels.flatMap((panel, index) => (panel.querySelector('.panelOverlay') ? index : []));

  await page.getByText('Panel 1').click({ button: 'right' });
  await expect.element(entry('Disconnect Camera: Camera 5')).toBeVisible();
  expect(seen).toEqual([['changePlayState', 'pause']]);
  await entry('Quick Replay').click();
  await entry('Layout').click();
  await entry('System 1').hover();
  // System 1 has gate in panel 0 and yard in panel 2. The overlays are what the menu lays over the
  // panels that the pointed entry means.
  expect(meant()).toEqual([0, 2]);
  await userEvent.keyboard('{ArrowDown}');
  // Door in panel 1 is the one camera of System 2. The overlays on 0 and 2 must be gone, as each
  // highlight first removes the layers of the last.
  expect(meant()).toEqual([1]);

  // Another panel's item closes that panel's own menu, not the one open on panel 0.
  publish('panelAttachedItem', 1, yard);
  publish('panelDetachedItem', 0, null); // an empty panel has been emptied once more
  expect(meant()).toEqual([1]);
  // Now an item really leaves panel 0, so its menu closes, and hiding it clears the overlays as
  // well.
  publish('panelDetachedItem', 0, gate);
  expect(document.querySelector('[role=menu]')).toBeNull();
  expect(meant()).toEqual([]);
});

/** A camera that the user may steer once it can move. */
function steerableCamera(systemId: string): Camera {
  const { server, cameras } = addSystem(systemId, { cameras: [7] });
  // The right to steer is only half of the condition: presets are asked for when the camera's ptz
  // is set too, which each test does itself.
  const rights = Object.assign(new LiveUserPermissions(), { base: true, ptz: true });
  server.passthroughPermissions = new UserPermissions(rights);
  const [camera] = cameras as [Camera];
  return camera;
}

test('a camera is asked for its presets by each panel that shows it, until it has any', async () => {
  const camera = steerableCamera('3');
  camera.ptz = true;
  // The first answer is an empty list, which counts as having none, so the second attach asks
  // again. That one brings Gate, and the third attach asks nothing: 1, 2, 2.
  const answers = [[], [new PtzPreset('1', 'Gate')]];
  const asked = vi.spyOn(camera, 'getPtzPresets').mockImplementation((callback) => {
    callback(new ResponseStatus(true), camera, answers.shift());
  });
  // The selector matches no element, so no menu is attached and just the subscriptions are at
  // work.
  new PanelMenu({ selector: '.none' });
  for (const times of [1, 2, 2]) {
    publish('panelAttachedItem', 0, camera, null);
    // Lets promise callbacks that are already due run before the calls are counted and the next
    // attach comes.
    await Promise.resolve();
    expect(asked).toHaveBeenCalledTimes(times);
  }
});

test('a digital-PTZ view is asked for its presets as soon as it has been made', () => {
  const view = steerableCamera('4');
  // Never calls back, so no presets arrive: the test is about when the question is put.
  const asked = vi.spyOn(view, 'getPtzPresets').mockImplementation(noop);
  new PanelMenu({ selector: '.none' });
  publish('panelAttachedItem', 0, view, null);
  expect(asked).not.toHaveBeenCalled();
  // Attaching came while ptz was unset and asked nothing. Once it is set, the message about the
  // new view has to ask by itself, without another attach.
  view.ptz = true;
  publish('panelDigitalPtzCreated', 0, view);
  expect(asked).toHaveBeenCalledOnce();
});
