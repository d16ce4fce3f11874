import type { Camera } from '../kzweb/Camera';
import type { Server } from '../kzweb/Server';
import { endSupervision, retryLater, supervise } from './supervision';
import { isComplete } from './Viewer';

const SERVER_REQUEST = '[getServerList]';

/** Begins with the recorder: its log-in may have ended, and the host page have another one by now. */
export function findCamera(): void {
  window.setXSSErrorHandler(SERVER_REQUEST, findAgain); // until the cameras are asked for, whoever does that
  window.getServerList();
}

/**
 * Asks once more where that has failed. A camera that is shown needs no list before its picture fails: lists that hang would
 * take the connections of the picture.
 */
function findAgain(): void {
  if (!isComplete()) findCamera();
}

/** Finds the recorder, unless the host page has named it already, and then its cameras. */
export function getServerList(): void {
  const take = (servers: Server[] | -1) => {
    const open = servers === -1 ? undefined : servers.find(({ login }) => !login);
    window.s_I ||= open?.toString() ?? '';
    if (window.s_I) return window.getCameraList();
    const isTold = servers !== -1; // which may be half of the list
    const message = isTold ? 'No recorder can be opened without a log-in.' : `${SERVER_REQUEST} has failed.`;
    retryLater(SERVER_REQUEST, message, findAgain);
  };
  supervise({
    request: SERVER_REQUEST,
    subject: '',
    retry: findAgain,
    ask: (answer) => window.kzweb.getServers(answer),
    take,
  });
}

export function getCameraList(): void {
  endSupervision(SERVER_REQUEST); // it has led here
  const request = '[getCameraList]';
  const { s_I: server } = window;
  const take = (cameras: Camera[] | -1) => {
    if (window.s_I !== server) return findCamera(); // the host page has another log-in by now
    if (cameras === -1) return retryLater(request, `${request} has failed.`, findAgain);
    const found = cameras.find(({ id }) => `${id}` === window.vmsCameraUID);
    // A recorder that has just started lists it later.
    if (!found) return retryLater(request, 'The camera was not found.', findAgain);
    const isShown = window.camera !== -1 && window.camera.id === found.id;
    window.camera = found;
    if (!isShown && window.pageArgs.time === undefined) window.isPaused = false; // else the user may have paused it
    window.loadImage(false);
    if (found.ptz) window.getPTZPresets();
  };
  supervise({
    request,
    subject: server,
    retry: findAgain,
    ask: (answer) => window.kzweb.getList(server, answer),
    take,
  });
}

type Preset = { id: string; name: string };

/** Milliseconds until the presets are asked for again when that has failed. */
const PRESET_PAUSE = 10_000;

/**
 * Fills the host page's choice of presets, which lies outside the viewer's frame. Nothing else waits for them. They are asked
 * for again only once a request has ended: a browser has few connections, and the picture needs one.
 */
export function getPTZPresets(): void {
  const { camera, kzweb } = window;
  if (camera === -1) return;
  const isWanted = () => window.camera === camera;
  const askLater = () => void setTimeout(() => isWanted() && window.getPTZPresets(), PRESET_PAUSE);
  kzweb.ptz(camera, (presets: Preset[] | -1) => {
    if (!isWanted() || document.currentScript !== script) return; // a late answer about another camera
    if (presets === -1) askLater();
    else showPresets(presets);
  });
  const script = document.getElementById(kzweb.nodeID);
  script?.addEventListener('error', askLater);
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
