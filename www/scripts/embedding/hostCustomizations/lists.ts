import type { Camera } from '../kzweb/Camera';
import type { Server } from '../kzweb/Server';
import { retryLater, supervise } from './supervision';

/** Finds the recorder, unless the host page has named it already, and then its cameras. */
export function getServerList(): void {
  const request = '[getServerList]';
  const take = (servers: Server[] | -1) => {
    const open = servers === -1 ? undefined : servers.find(({ login }) => !login);
    window.s_I ||= open?.toString() ?? '';
    if (window.s_I) return window.getCameraList();
    const isTold = servers !== -1; // which may be half of the list
    const message = isTold ? 'No recorder can be opened without a log-in.' : `${request} has failed.`;
    fail(message, () => window.getServerList());
  };
  supervise(
    request,
    () => window.getServerList(),
    (answer) => window.kzweb.getServers(answer),
    take,
  );
}

export function getCameraList(): void {
  const request = '[getCameraList]';
  const { s_I: server } = window;
  const take = (cameras: Camera[] | -1) => {
    if (window.s_I !== server) return; // the viewer has gone on to another recorder
    const askAgain = () => window.getCameraList();
    if (cameras === -1) return fail(`${request} has failed.`, askAgain);
    const found = cameras.find(({ id }) => `${id}` === window.vmsCameraUID);
    if (!found) return fail('The camera was not found.', askAgain); // a recorder that has just started lists it later
    window.camera = found;
    if (found.ptz) window.getPTZPresets();
    if (window.pageArgs.time !== undefined) return;
    window.isPaused = false;
    window.loadImage();
  };
  supervise(
    request,
    () => window.getCameraList(),
    (answer) => window.kzweb.getList(server, answer),
    take,
  );
}

function fail(message: string, retry: () => void): void {
  window.displayErrorSpan(message);
  retryLater(retry);
}

type Preset = { id: string; name: string };

/** Fills the host page's choice of presets, which lies outside the viewer's frame. */
export function getPTZPresets(): void {
  const { camera } = window;
  if (camera === -1) return;
  const take = (presets: Preset[] | -1) => {
    if (presets !== -1 && window.camera === camera) showPresets(presets);
  };
  supervise(
    '[getPTZPresets]',
    () => window.getPTZPresets(),
    (answer) => window.kzweb.ptz(camera, answer),
    take,
  );
}

function showPresets(presets: readonly Preset[]): void {
  try {
    const options = [{ id: '-1', name: 'Camera Preset' }, ...presets].map(
      ({ id, name }) => new Option(name, id),
    );
    window.parent.document.getElementById('preset')?.replaceChildren(...options);
  } catch {
    // The page around the viewer is on another site, and has no choice for us.
  }
}
