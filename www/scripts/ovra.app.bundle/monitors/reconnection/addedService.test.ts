/*
 * Adds a second web service beside a connected site and disturbs its first moments, by a pause or
 * by the return of the network. The demo behind the new service holds back or fails chosen calls,
 * the disturbance comes in between, and the late outcome is let through before or after it. In the
 * end the service has to be connected, or its recorder has to have cameras.
 */
import { describe, expect, test } from 'vitest';
import { addService } from '../../../../../test/browser/addService';
import { connectSite } from '../../../../../test/browser/connectedSite';
import { startDemo } from '../../../../../test/browser/demo';
import { serverNamed } from '../../../../../test/browser/knownRecorders';
import { goOnline, pauseAndResume } from '../../../../../test/browser/lostConnections';
import { getServiceStatus } from '../../stores/aggregators/Service';
import CameraStore from '../../stores/CameraStore';
import StartupStore from '../../stores/StartupStore';

test('a pause while a new web service comes up begins that anew, however long the answer before it takes', async () => {
  const site = await connectSite();
  const other = await startDemo();
  const service = addService(other.url);
  await other.hold('serverlist.web');
  await expect.poll(() => other.requests('serverlist.web')).toHaveLength(1);
  await pauseAndResume(site);
  // The first request is still held here, so a second one shows that the new start does not wait
  // for the old answer.
  await expect.poll(() => other.requests('serverlist.web')).toHaveLength(2);
  await other.release('serverlist.web');
  await expect.poll(() => getServiceStatus(service)).toBe('connected');
});

describe.each([
  { what: 'a pause', comeBack: pauseAndResume },
  { what: 'a dead spot', comeBack: goOnline },
])('$what just after a web service was added', ({ comeBack }) => {
  test('does not keep it away, though its call fails only afterwards', async () => {
    const site = await connectSite();
    const demo = await startDemo();
    await demo.hold('serviceinfo.web');
    // Two replies in turn: the list fails once, then comes back empty, which is enough for the
    // service to count as connected.
    await demo.answer('serverlist.web', { status: 500 }, { body: { success: true, list: [] } });
    const added = addService(demo.url);
    await expect.poll(() => demo.requests('serviceinfo.web')).toHaveLength(1);

    await comeBack(site);
    await demo.release('serviceinfo.web');
    await expect.poll(() => getServiceStatus(added)).toBe('connected');
  });

  test('does not leave its recorder without cameras', async () => {
    const site = await connectSite();
    const demo = await startDemo();
    await demo.answer('cameralist.web', { status: 500 });
    addService(demo.url);
    // Two are the site's own recorder and the new one, which completes its startup although its
    // camera list has failed. Waiting for this puts the failure before the disturbance.
    await expect.poll(StartupStore.getCompletedServers).toHaveLength(2);
    await demo.release('cameralist.web');

    await comeBack(site);
    await expect.poll(() => CameraStore.getSourceCameras(serverNamed('Harbour Depot'))).not.toEqual([]);
  });
});
