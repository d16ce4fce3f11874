/*
 * Checks that zoom and digital-PTZ views outlive the time in which no panel shows their camera.
 * Cameras leave by a shorter list, a turned page, a smaller layout, a logout or a new run, and are
 * then shown again. `list` fills the panels in order, and `getPanels` sums each one up as a short
 * text, so that an expectation reads like the screen. Most steps depend on those before them,
 * since the tests carry the same panels through several changes.
 */
import { expect, test } from 'vitest';
import { addService } from '../../../../../test/browser/addService';
import { forgetRun } from '../../../../../test/browser/forgetRun';
import { listRecorder } from '../../../../../test/browser/knownRecorders';
import * as KZWEB2 from '../../../api-v2';
import PanelActions from '../../actions/PanelActions';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import { LayoutTypes, ScrollViewLayoutType } from '../../libs/video/LayoutTypes';
import { Camera } from '../../types/Camera';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import PanelStore from '../PanelStore';

const id = 'live';
const roi = { top: 1, left: 2, width: 3, height: 4 };

/**
 * The position in the arguments becomes the slot, so listing the same cameras in another order
 * moves them. Without arguments the panels are emptied.
 */
const list = (...cameras: Camera[]) =>
  PanelActions.setCameras({ id, cameras: cameras.map((camera, slot) => ({ camera, slot })) });
/**
 * Joins the camera's id, `enlarged` if there is a zoom, and the kind of view. A finished view
 * reads `view panorama`, since it has an id of its own; one that is still wanted reads `2
 * panorama`, since camera 2 is shown meanwhile.
 */
const getPanels = () =>
  PanelStore.getCameras(id).map(({ camera, roi: region, digitalPtzView }) =>
    [camera.source?.id, region && 'enlarged', digitalPtzView?.kind]
      .filter((part) => part !== undefined)
      .join(' '),
  );

/** A grid with an enlarged camera 1 and a view of camera 2, which the user changes for the scroll view. */
function openScrollView() {
  const { server, camera } = listRecorder(addService('https://gate.example', { slug: 'gate' }));
  const view = new KZWEB2.Camera(server, 'view');
  view.sourceCamera = camera(2).source as KZWEB2.Camera;
  view.digitalPtzType = 'panorama';
  const shown = { camera: new Camera(view), slot: 2, digitalPtzView: view.digitalPtzView };
  // The layout comes first, since cameras without a panel in it would be dropped. Slot 1 stays
  // empty, so the view moves from slot 2 to 1 when the list is shown.
  PanelActions.setLayout({ id, layout: LayoutTypes[3] });
  PanelActions.setCameras({ id, cameras: [{ camera: camera(1), slot: 0, roi }, shown] });
  PanelActions.setLayout({ id, layout: ScrollViewLayoutType });
  // The plain camera 2 is listed, yet its panel keeps the view: panels are matched by the camera
  // behind a view.
  list(camera(1), camera(2), camera(3));
  return { server, camera };
}

test('zoom and views come along from a grid, and stay with their cameras while the list leaves them out', () => {
  const { camera } = openScrollView();
  expect(getPanels()).toEqual(['1 enlarged', 'view panorama', '3']);
  list(camera(3), camera(1));
  expect(getPanels()).toEqual(['3', '1 enlarged']);
  list(camera(3));
  list(camera(3), camera(2), camera(1));
  // The recorder has to make the view again, since nobody has shown it.
  expect(getPanels()).toEqual(['3', '2 panorama', '1 enlarged']);
});

test('zoom and views come back with their page, and after a layout that had no room for them', () => {
  const { camera } = openScrollView();
  const turnTo = (shown: Camera) =>
    PanelActions.setCameras({ id, cameras: [{ camera: shown, slot: 0 }], passing: 'page' });
  // The grid's own arrangement counts here, not that of the scroll view: camera 1 had slot 0,
  // while slot 2 of the view has no panel.
  PanelActions.setLayout({ id, layout: LayoutTypes[0] });
  expect(getPanels()).toEqual(['1 enlarged']);
  turnTo(camera(2));
  expect(getPanels()).toEqual(['2 panorama']);
  turnTo(camera(1));
  expect(getPanels()).toEqual(['1 enlarged']);
  // Without a `roi` the zoom is reset. Camera 1 then has nothing to be remembered when the page
  // turns, which is why it comes back plain at the end.
  PanelActions.setPanelRoi({ id, slot: 0 });
  turnTo(camera(3));
  PanelActions.setLayout({ id, layout: ScrollViewLayoutType });
  list(camera(1), camera(2), camera(3));
  expect(getPanels()).toEqual(['1', '2 panorama', '3']);
});

test('the next run knows what the list has left out, also of a recorder that was switched off, until its web service is deleted', () => {
  list(openScrollView().camera(3));
  // Going through JSON leaves just what can be stored, so the view's record from this run can't
  // slip into the next.
  const stored = JSON.parse(JSON.stringify(PanelStore.toStorageData()));
  forgetRun();

  PanelActions.loadStorageData(stored);
  const { server, camera } = listRecorder(addService('https://gate.example', { slug: 'gate' }));
  list(camera(1), camera(2));
  expect(getPanels()).toEqual(['1 enlarged', '2 panorama']);

  list(camera(3));
  // The recorder goes while cameras 1 and 2 are already off the list, so their zoom and view have
  // to be kept without any panel to hold them.
  ServerActions.disableServer(server);
  list();
  ServerActions.enableServer(server);
  listRecorder(server.service);
  list(camera(1), camera(2));
  expect(getPanels()).toEqual(['1 enlarged', '2 panorama']);

  list(camera(3));
  // Unlike switching the recorder off, deleting its service forgets both, though the same address
  // is added again afterwards.
  ServiceActions.deleteService(server.service);
  listRecorder(addService('https://gate.example', { slug: 'gate' }));
  list(camera(1), camera(2));
  expect(getPanels()).toEqual(['1', '2']);
});

test.each([
  {
    how: 'the page is turned',
    leave: (shown: Camera) =>
      PanelActions.setCameras({ id, cameras: [{ camera: shown, slot: 0 }], passing: 'page' }),
  },
  { how: 'a smaller layout is chosen', leave: () => PanelActions.setLayout({ id, layout: LayoutTypes[0] }) },
])('zoom and views of cameras that are still awaited are known after $how', ({ leave }) => {
  const service = addService('https://gate.example');
  const [here, away] = [listRecorder(service, '1'), listRecorder(service, '2')];
  const panel = { camera: away.camera(1), slot: 1, roi };
  const view = { camera: away.camera(2), slot: 2, digitalPtzView: new KZWEB2.DigitalPtzView('panorama') };
  PanelActions.setLayout({ id, layout: LayoutTypes[3] });
  PanelActions.setCameras({ id, cameras: [{ camera: here.camera(0), slot: 0 }, panel, view] });
  // The logout comes before `leave`, so the zoom and view belong to cameras that merely wait in
  // slots 1 and 2 when those panels go.
  ServerActions.performLogout(away.server, ServerLoginTypes.none);
  leave(here.camera(3));
  listRecorder(service, '2');
  // The returning cameras must not push into the single panel that is left; they show up once the
  // scroll view lists them.
  expect(getPanels()).toHaveLength(1);

  PanelActions.setLayout({ id, layout: ScrollViewLayoutType });
  list(away.camera(1), away.camera(2));
  expect(getPanels()).toEqual(['1 enlarged', '2 panorama']);
});

test('recorders that go and come back one after the other all bring their zoom', () => {
  const service = addService('https://gate.example');
  const [first, second] = [listRecorder(service, '1'), listRecorder(service, '2')];
  PanelActions.setLayout({ id, layout: ScrollViewLayoutType });
  list(first.camera(1), second.camera(2));
  for (const slot of [0, 1]) PanelActions.setPanelRoi({ id, slot, roi });
  for (const { server } of [first, second]) {
    ServerActions.performLogout(server, ServerLoginTypes.none);
    // After the first logout the list closes up, and the second recorder's camera moves from slot
    // 1 to 0. Both cameras have then had slot 0, and neither may displace the other on return.
    if (server === first.server) list(second.camera(2));
  }
  expect(getPanels()).toEqual([]);
  listRecorder(service, '1');
  listRecorder(service, '2');
  expect(getPanels()).toEqual(['1 enlarged', '2 enlarged']);
});
