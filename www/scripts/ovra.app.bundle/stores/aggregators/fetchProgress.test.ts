/*
 * Checks what is said of lists that are still loading, have failed or will never come, and that
 * panels keep their cameras meanwhile. Most tests run the whole application against a demo web
 * service: they fix an answer with `demo.answer`, start with stored settings, wait for what the
 * panels say, and lift the answer with `demo.release`. Answers have to be fixed before the start,
 * or the first requests would get the real lists. As loading takes its time, results are polled
 * for instead of being read once.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { startDemo } from '../../../../../test/browser/demo';
import { startSecurityDevices } from '../../../../../test/browser/securityDevices';
import { startApplication, withServices } from '../../../../../test/browser/startApplication';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import SecurityIntegrationsActions from '../../actions/SecurityIntegrationsActions';
import ServerActions from '../../actions/ServerActions';
import ViewActions from '../../actions/ViewActions';
import { Permission } from '../../types/Permission';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import PanelStore from '../PanelStore';
import StartupStore from '../StartupStore';
import { getFetchProgress } from './fetchProgress';
import { getAwaitedCamera } from './liveCameras';

test('nothing is missing from a web service whose recorders are all off, which the start leaves alone', async () => {
  const demo = await startDemo({ recorders: ['warehouse'] });
  // The only recorder is stored as switched off, so no camera list will ever be asked for.
  await startApplication({
    ...withServices({ url: demo.url }),
    servers: { servers: [{ serverKey: 'web1/12/', enabled: false, loginType: ServerLoginTypes.none }] },
  });
  // Progress is read only after the start is over; before that, an incomplete state would prove
  // nothing.
  await expect.poll(StartupStore.isComplete).toBe(true);
  expect(getFetchProgress(ServerActions.fetchCameras, 'all')).toEqual({ state: 'complete' });
  expect(getAwaitedCamera(0)).toBeUndefined(); // the live page would wait for ever
});

test('what is asked for again and again says all the time what is known of it', async () => {
  const { depot } = await startSecurityDevices();
  const { fetchDevices, fetchDevicesError } = SecurityIntegrationsActions;
  // The group may watch live but has no right to views, so a list of views is not to be waited
  // for.
  const permissions = new KZWEB2.UserGroupPermissions([Permission.live.base]);
  depot.setPassthroughGroup(new KZWEB2.UserGroup('', 0, permissions));
  ServerActions.performLoginSuccess(depot, ServerLoginTypes.none);
  ServerActions.fetchStatusError(depot);
  // Gives the state of the devices first and that of the views second.
  const getStates = () =>
    [fetchDevices, ViewActions.fetchViews].map((call) => getFetchProgress(call, 'all').state);

  // Both calls are made again and the states are read at once, without waiting. What counts is
  // thus the last answer to each call and not that a new one is under way.
  ServerActions.fetchStatus(depot, []);
  fetchDevices(depot, true);
  expect(getStates()).toEqual(['complete', 'complete']); // nobody may have the views
  fetchDevicesError(depot);
  fetchDevices(depot, true);
  // The new call for devices has no answer yet, so the earlier failure still shows. The views are
  // not touched by it.
  expect(getStates()).toEqual(['failed', 'complete']);
});

const CAMERA = { index: 0, item: 201, type: 1 };

// In the first two rows the recorder is listed, so the panel can give its name and its state. In
// the others the key leads to no recorder, be it number 99 of a known service or a service that
// doesn't exist, and no name is left to show.
test.each([
  { fault: 'is switched off', serverKey: 'web1/2/', isOff: true, says: 'Harbour Depot: Disabled' },
  { fault: 'fails to list its cameras', serverKey: 'web1/2/', says: 'Harbour Depot: Loading has failed' },
  { fault: 'has left its web service', serverKey: 'web1/99/', says: 'Not available' },
  { fault: 'was deleted', serverKey: 'web7/2/', says: 'Not available' },
])(
  'a panel says that its recorder $fault, and keeps its place',
  async ({ serverKey, isOff = false, says }) => {
    const demo = await startDemo({ recorders: ['depot', 'warehouse'] });
    // Holds for all rows; still, the recorder that is switched off must be called disabled and not
    // failed.
    await demo.answer('cameralist.web', { status: 500 });
    await startApplication({
      ...withServices({ url: demo.url }),
      servers: {
        servers: [
          { serverKey: 'web1/2/', enabled: !isOff, loginType: ServerLoginTypes.none },
          { serverKey: 'web1/12/', enabled: true, loginType: ServerLoginTypes.none },
        ],
      },
      panels: { current: { name: '1', size: 1, items: [{ ...CAMERA, serverKey }] } },
    });
    await expect.element(page.getByRole('button', { name: says })).toBeVisible();
    // The reference to the camera must survive in the stored view, or the panel would stay empty
    // once the recorder is back.
    expect(PanelStore.getStoredLiveView().items).toMatchObject([{ ...CAMERA, serverKey }]);
  },
);

// An empty list is no failure: without a single camera the panels go on saying that they are
// loading.
test.each([
  { answer: { status: 500 }, says: 'Loading has failed' },
  { answer: { body: { success: true, Cameras: [] } }, says: 'Loading…' },
])('at a first run, the panels say "$says" until the first cameras come', async ({ answer, says }) => {
  const demo = await startDemo({ recorders: ['warehouse'] });
  await demo.answer('cameralist.web', answer);
  // Neither recorders nor panels are stored, which makes this a first run.
  await startApplication(withServices({ url: demo.url }));
  ApplicationActions.changePage('live');
  // Several panels may say the same, so the first one is enough.
  await expect.element(page.getByRole('button', { name: says }).first()).toBeVisible();
  await demo.release('cameralist.web');
  // The cameras have to arrive by themselves, without a reload or a change of page.
  await expect.poll(() => PanelStore.getCameras('live').length).toBeGreaterThan(0);
});

test('a live page outlives empty lists, also the next run, and shows the cameras as soon as they are listed', async () => {
  const demo = await startDemo({ recorders: ['depot'] });
  await demo.answer('cameralist.web', { body: { success: true, Cameras: [] } });
  const current = { name: '1', size: 1, items: [{ index: 0, item: 257, type: 1, serverKey: 'web1/2/' }] };
  const { restart } = await startApplication({
    ...withServices({ url: demo.url }),
    servers: { servers: [{ serverKey: 'web1/2/', enabled: true, loginType: ServerLoginTypes.none }] },
    panels: { current },
  });
  // Waiting for this text makes sure that the empty list has been dealt with before the restart,
  // as that is what could have wiped the stored panel.
  await expect.element(page.getByRole('button', { name: 'Not available' })).toBeVisible();
  await restart();
  // The list is still empty in the second run, so the panel has to wait again instead of giving up
  // its camera.
  await expect.element(page.getByRole('button', { name: 'Loading…' }).first()).toBeVisible();
  await demo.release('cameralist.web');
  // "Front Door" is camera 257 of the stored panel; any other name would mean that the panel was
  // filled anew.
  await expect
    .poll(() => PanelStore.getCameras('live').map(({ camera }) => camera.name))
    .toEqual(['Front Door']);
});

test('the camera of a recorder that was taken off its web service is back once that lists it again', async () => {
  const demo = await startDemo({ recorders: ['depot', 'warehouse'] });
  // The list names only the warehouse, although the demo also has the depot, to which the stored
  // panel refers.
  const list = [{ id: '12', name: 'Warehouse', login: false }];
  await demo.answer('serverlist.web', { body: { success: true, list } });
  await startApplication({
    ...withServices({ url: demo.url }),
    servers: {
      servers: [
        { serverKey: 'web1/2/', enabled: true, loginType: ServerLoginTypes.none },
        { serverKey: 'web1/12/', enabled: true, loginType: ServerLoginTypes.none },
      ],
    },
    panels: {
      current: { name: '1', size: 1, items: [{ index: 0, item: 257, type: 1, serverKey: 'web1/2/' }] },
    },
  });
  // Shows that the shortened list has arrived; released earlier, it might never have been in
  // effect.
  await expect.element(page.getByRole('button', { name: 'Not available' })).toBeVisible();
  await demo.release('serverlist.web');
  ApplicationActions.changePage('doors');
  // Read from the store, since the live page is no longer the current one. The panel must have
  // kept its reference to the depot all along.
  await expect
    .poll(() => PanelStore.getCameras('live').map(({ camera }) => camera.name))
    .toEqual(['Front Door']);
});
