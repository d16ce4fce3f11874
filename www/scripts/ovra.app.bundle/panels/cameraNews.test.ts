/*
 * Runs the whole application against a demo recorder and changes that recorder while the live page
 * is open. Each test first waits for the panels of the starting state, then alters cameras on the
 * recorder and polls the labels of the panels until the news has arrived. The clock is moved by
 * hand within the polls, because the page asks again only as its timers come due.
 */
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { cameraIds } from '../../../../demo/site/depot/cameras';
import { type Demo, startDemo } from '../../../../test/browser/demo';
import { startFakePhone } from '../../../../test/browser/fakePhone';
import { startApplication, withServices } from '../../../../test/browser/startApplication';
import { stopPolls } from '../../../../test/browser/stopPolls';
import * as KZWEB2 from '../../api-v2';
import ServerActions from '../actions/ServerActions';
import { UxConstants } from '../libs/UxConstants';
import PanelStore from '../stores/PanelStore';
import ServerStore from '../stores/ServerStore';

/* What recorders tell of their cameras while the live page is open, within the whole application. */

const { urls } = KZWEB2;
const DEPOT = 2;

/** The live page of a first run, which fills itself. */
async function openLive(prepare: (demo: Demo) => Promise<void>) {
  stopPolls();
  startFakePhone();
  const demo = await startDemo({ recorders: ['depot'] });
  // The recorder is changed before the application starts, so the very first camera list already
  // holds the change.
  await prepare(demo);
  const { container } = await startApplication(withServices({ url: demo.url }));
  // Reads the page anew at each call, so it can be polled. A label holds the camera's name, and
  // its state too where there is one, as in "Front Door, video loss".
  const names = () =>
    [...container.querySelectorAll('[data-page="live"] button[data-slot]')].map((panel) =>
      panel.getAttribute('aria-label'),
    );
  return { demo, names };
}

test('a camera that is dark at the first start has its panel, which says so, and plays as soon as it can', async () => {
  const { demo, names } = await openLive((demo) =>
    demo.changeItem(DEPOT, 'cameras', 'Front Door', { hasNoVideo: true }),
  );
  await expect.poll(names).toContain('Front Door, video loss');
  await expect.element(page.getByText('No video', { exact: true })).toBeVisible();
  // No request for video may carry the id of the dark camera in its query.
  const asked = await demo.requests(urls.video);
  expect(asked.filter(({ query }) => query.some(([, value]) => value === `${cameraIds.frontDoor}`))).toEqual(
    [],
  );

  await demo.setCameraStatus(DEPOT, cameraIds.frontDoor, { motion: false, loss: false });
  const isDark = () => {
    vi.advanceTimersByTime(UxConstants.interval.medium);
    return names().includes('Front Door, video loss');
  };
  await expect.poll(isDark).toBe(false);
  await expect.poll(names).toContain('Front Door');
  await expect.element(page.getByText('No video', { exact: true })).not.toBeInTheDocument();
});

test('what is renamed on the recorder has its new name in the panel, and what is deleted there is shown no more', async () => {
  const { demo, names } = await openLive(() => Promise.resolve());
  // Compares only the start of the label, so a panel counts whatever state follows the name.
  const hasPanel = (name: string) => names().some((label) => label?.startsWith(name));
  // Both panels must have been there, or the absence of "Loading Dock" later would prove nothing.
  await expect.poll(() => hasPanel('Front Door') && hasPanel('Loading Dock')).toBe(true);
  await demo.changeItem(DEPOT, 'cameras', 'Front Door', { name: 'Porch' });
  await demo.deleteItem(DEPOT, 'cameras', 'Loading Dock');
  const renew = () => {
    for (const server of ServerStore.getServers()) ServerActions.fetchCameras(server);
    vi.advanceTimersByTime(UxConstants.interval.medium); // only lists that are apart tell that something has gone
    return hasPanel('Loading Dock');
  };
  await expect.poll(renew, { interval: 500 }).toBe(false);
  await expect.poll(() => hasPanel('Porch')).toBe(true);
  // The new name replaces the old one; it does not come as a further panel.
  expect(hasPanel('Front Door')).toBe(false);
  expect(PanelStore.getCamerasArray('live').map(({ name }) => name)).not.toContain('Loading Dock');
});
