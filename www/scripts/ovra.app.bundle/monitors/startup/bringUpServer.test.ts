/*
 * Lets one request of a recorder fail during the start, then checks that a later page change
 * fetches what is missing. Once that is there, another page change must not ask for anything
 * again.
 */
import { expect, test } from 'vitest';
import { addService } from '../../../../../test/browser/addService';
import { calmDown, connectSite } from '../../../../../test/browser/connectedSite';
import { startDemo } from '../../../../../test/browser/demo';
import { serverNamed } from '../../../../../test/browser/knownRecorders';
import ApplicationActions from '../../actions/ApplicationActions';
import CameraStore from '../../stores/CameraStore';
import StartupStore from '../../stores/StartupStore';
import SystemAlertsStore from '../../stores/SystemAlertsStore';

test.each([
  {
    what: 'cameras',
    path: 'cameralist.web',
    hasCome: () => CameraStore.getSourceCameras(serverNamed('Harbour Depot')).length > 0,
  },
  {
    what: 'resource key',
    path: 'resourcekey.web',
    hasCome: () => serverNamed('Harbour Depot').service.resourceKey !== '',
  },
])(
  'what a recorder could not send at the start, as its $what, is there once the user opens another page',
  async ({ path, hasCome }) => {
    await connectSite();
    const demo = await startDemo();
    await demo.answer(path, { status: 500 });
    addService(demo.url);
    // The start of a recorder counts as complete when its queue has run through, even if a fetch
    // in it has failed.
    await expect.poll(StartupStore.getCompletedServers).toHaveLength(2);
    await calmDown();
    expect(hasCome()).toBe(false);

    // This change comes while the request is still answered with 500, so what is missing stays
    // missing until the path is released.
    ApplicationActions.changePage('doors');
    await calmDown();
    await demo.release(path);
    ApplicationActions.changePage('cameras');
    await expect.poll(hasCome).toBe(true);
    await expect.poll(SystemAlertsStore.getConfigAlerts).toEqual([]);

    await calmDown();
    // Drops the requests made so far, so that the list below holds just what the next page change
    // causes.
    await demo.forgetRequests();
    ApplicationActions.changePage('views');
    await calmDown();
    expect((await demo.requests()).map((request) => request.path)).toEqual([]);
  },
);
