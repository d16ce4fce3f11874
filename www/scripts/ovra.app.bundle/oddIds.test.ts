/*
 * Runs the whole application against the demo site with certain ids and names replaced by
 * `constructor`, `toString`, `__proto__` and the like, to show that lookups by such words don't
 * hit what objects inherit. The replacing happens in `JSON.parse`, so it must be in place before
 * the demo and the application start. Once the devices are loaded, the test walks through the
 * drawer's pages and reads their titles.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { cameraIds } from '../../../demo/site/depot/cameras';
import { deviceIds, sensorIds } from '../../../demo/site/depot/securityDevices';
import { startDemo } from '../../../test/browser/demo';
import { startFakePhone } from '../../../test/browser/fakePhone';
import { startApplication, withServices } from '../../../test/browser/startApplication';
import ApplicationActions from './actions/ApplicationActions';
import type { PageType } from './libs/PageTypes';
import { PageMap } from './pages/PageMap';
import ApplicationStore from './stores/ApplicationStore';
import CameraStore from './stores/CameraStore';
import SecurityIntegrationsStore from './stores/SecurityIntegrationsStore';

/** Ids and names of the depot, and what every record inherits. */
const RENAMED = new Map([
  [`${cameraIds.loadingDock}`, 'constructor'],
  [`${cameraIds.loadingDockSmall}`, 'valueOf'],
  [`${cameraIds.frontDoor}`, 'toString'],
  [`${sensorIds.mainGate}`, 'hasOwnProperty'],
  ['Gates', 'constructor'],
  ['Outside', 'toString'],
  ['Main Gate', '__proto__'],
]);

test('every page opens where ids and names are those of what all records inherit', async () => {
  // Taken before the spy is set, or the mock would call itself without end.
  const { parse } = JSON;
  // Values are swapped, keys are not. The template string lets a numeric id match too: 7 and '7'
  // both look up '7'.
  const rename = (_name: string, value: unknown) =>
    typeof value === 'object' ? value : (RENAMED.get(`${value}`) ?? value);
  const read = vi.spyOn(JSON, 'parse').mockImplementation((text) => parse(text, rename));
  onTestFinished(() => read.mockRestore());
  startFakePhone();
  const demo = await startDemo({ anyOrigin: true });
  await startApplication(withServices({ url: demo.url }));
  await expect
    .poll(() => SecurityIntegrationsStore.getAllDevices())
    .toHaveLength(Object.keys(deviceIds).length);

  const dock = CameraStore.getCameras().find(({ name }) => name === 'Loading Dock');
  expect(dock?.children[0]?.name).toBe('Loading Dock, small'); // its copies in the cloud may be known by now, too
  const readTitle = () => page.getByRole('heading', { level: 1 }).element().textContent;
  for (const [pageId, { drawer }] of Object.entries(PageMap)) {
    if (!drawer || pageId === ApplicationStore.getCurrentPageInfo().pageId) continue;
    const before = readTitle();
    ApplicationActions.changePage(pageId as PageType);
    // The old title must go first, or the check below would read the page just left.
    await expect.poll(readTitle).not.toBe(before);
    expect(readTitle(), pageId).not.toBe('Something went wrong.');
  }
});
