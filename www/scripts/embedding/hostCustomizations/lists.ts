import type { Camera } from '../kzweb/Camera';
import type { Server } from '../kzweb/Server';
import { endSupervision, setXSSErrorHandler, supervise } from './supervision';
import { isComplete, isWanted, keepForService } from './Viewer';

const SERVER_REQUEST = '[getServerList]';

/** Begins with the recorder: its log-in may have ended, and the host page have another one by now. */
export function findCamera(): void {
  if (window.isUnloaded) return;
  setXSSErrorHandler(SERVER_REQUEST, findAgain); // until the cameras are asked for, whoever does that
  window.getServerList();
}

/**
 * Asks once more where that has failed. A camera that is shown needs no list before its picture fails: lists that hang would
 * take the connections of the picture.
 */
function findAgain(): void {
  if (!isComplete()) findCamera();
}

/** What the web service has listed so far, for a host page that names no recorder. */
const getListed = keepForService(() => ({
  /** Whether there is more than one recorder: a web service that has just started may list them one by one. */
  areSeveral: false,
  /** The only recorder. */
  guess: '',
}));

const findRecorder = (): string => window.s_I || getListed().guess;

/** Of several recorders, none can be taken: each may have a camera of the wanted id. Tells whether that ends a guess. */
function noteServers(servers: Server[] | -1): boolean {
  const [first, second] = servers === -1 ? [] : servers;
  const listed = getListed();
  const hadGuess = listed.guess !== '';
  const isAnother = hadGuess && first !== undefined && `${first}` !== listed.guess;
  listed.areSeveral ||= isAnother || second !== undefined;
  if (listed.areSeveral) listed.guess = '';
  else if (first) listed.guess = first.login ? '' : `${first}`;
  return hadGuess && listed.areSeveral && !window.s_I;
}

/** Finds the recorder, unless the host page has named it already, and then its cameras. */
export function getServerList(): void {
  supervise({
    request: SERVER_REQUEST,
    subject: '',
    ask: (answer) => window.kzweb.getServers(answer),
    take(servers: Server[] | -1) {
      if (noteServers(servers)) return void window.loadCamera();
      if (findRecorder()) return void window.getCameraList();
      if (servers === -1) return `${SERVER_REQUEST} has failed.`;
      if (getListed().areSeveral)
        return "There are several recorders, and s_I doesn't name the one of the camera.";
      return 'No recorder can be opened without a log-in.'; // the list may be half of it
    },
    retry: findAgain,
  });
}

/** Seconds until the list is looked at again while a guessed recorder is shown. */
const DOUBT_PAUSE = 30;
let doubtTimer = 0;

/** Begins anew once another recorder is listed, which may be the one that is meant. */
function doubtGuess(): void {
  clearTimeout(doubtTimer);
  doubtTimer = window.setTimeout(() => {
    if (window.s_I || window.camera === -1 || window.isUnloaded) return;
    doubtGuess();
    window.kzweb.getServers((servers: Server[] | -1) => {
      if (noteServers(servers) && !window.isUnloaded) window.loadCamera();
    });
  }, DOUBT_PAUSE * window.MS_IN_SECONDS);
}

export function getCameraList(): void {
  endSupervision(SERVER_REQUEST); // it has led here
  const request = '[getCameraList]';
  const server = findRecorder();
  supervise({
    request,
    subject: server,
    ask: (answer) => window.kzweb.getList(server, answer),
    take(cameras: Camera[] | -1) {
      if (findRecorder() !== server) return void findCamera(); // the host page has another log-in by now
      if (cameras === -1) return `${request} has failed.`;
      const found = cameras.find(isWanted);
      if (!found) return 'The camera was not found.'; // a recorder that has just started lists it later
      return void takeCamera(found);
    },
    retry: findAgain,
  });
}

function takeCamera(found: Camera): void {
  const isShown = window.camera !== -1 && window.camera.id === found.id;
  window.camera = found;
  if (!isShown && window.pageArgs.time === undefined) window.isPaused = false; // else the user may have paused it
  window.loadImage(false);
  if (!window.s_I) doubtGuess();
  if (found.ptz) window.getPTZPresets();
}

type Preset = { id: string; name: string };

/** Seconds until the presets are asked for again when that has failed; each further pause is twice as long. */
const PRESET_PAUSE = { first: 10, longest: 300 };
let presetTimer = 0;

/** Fills the host page's choice of presets, which lies outside the viewer's frame. Nothing else waits for them. */
export function getPTZPresets(): void {
  askForPresets(PRESET_PAUSE.first);
}

/** Asks again only once a request has ended: a browser has few connections, and the picture needs one. */
function askForPresets(pause: number): void {
  clearTimeout(presetTimer);
  const { camera, kzweb } = window;
  if (camera === -1) return;
  const isWanted = () => window.camera === camera;
  const askLater = () => {
    if (!isWanted()) return;
    clearTimeout(presetTimer);
    const nextPause = Math.min(pause * 2, PRESET_PAUSE.longest);
    const askAgain = () => isWanted() && askForPresets(nextPause);
    presetTimer = window.setTimeout(askAgain, pause * window.MS_IN_SECONDS);
  };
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
