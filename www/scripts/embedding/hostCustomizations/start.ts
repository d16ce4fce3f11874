import { emptyClock } from './display';
import { findCamera } from './lists';
import { forgetSearch, forgetTime, matchViewer } from './playback';
import { dropSearch, endSearch } from './sessions';
import { endAllSupervision, endSupervision, supervise } from './supervision';
import { addressOf, emptyImage } from './Viewer';

/** Starts the viewer with the camera and the arguments that the page has by now. */
export function loadCamera(): void {
  if (!window.kzweb) {
    setTimeout(() => window.loadCamera(), 100);
    return;
  }
  window.onresize = () => window.setSize();
  window.camera = -1;
  window.errorCount = 0;
  window.isUnloaded = false;
  endSearch();
  forgetSearch();
  endAllSupervision();
  emptyClock();
  emptyImage(); // its last frame may still be under way
  createFrameImage();
  window.kzweb.setXSS(addressOf(''));
  findCamera();

  window.vcrSpeed = 1;
  window.vcrState = window.PLAY;
  window.vcrLive = false;
  window.pageArgs = window.getArgs();
  window.slot = window.pageArgs.slot ?? '';
  window.argsTime = window.pageArgs.time ?? '';
  if (window.pageArgs.time === undefined) {
    window.m_playbackTime = '';
    window.m_frameTime = '';
    window.printSpeed();
    window.printDate();
  }
  window.setSize();
  window.isPaused = true;
  window.initPlayback();
}

function createFrameImage(): void {
  const image = new Image(window.c_W, window.c_H || undefined);
  image.id = 'camera_image';
  image.alt = '';
  window.imgTag = image;
  window.updateLoadImagesHandlers();
  if (window.isCanvasSupported()) window.createCanvasTag();
  const place = document.getElementById('liveVideoSpan');
  place?.replaceChildren();
  window.createErrorSpan();
  place?.append(window.canvasTag ?? image);
}

const SEARCH_REQUEST = '[startSearch]';
let waiting = 0;

/** Shows recorded video where the page's arguments name a time, and else live video. */
export function initPlayback(): void {
  clearTimeout(waiting);
  endSupervision(SEARCH_REQUEST); // what it finds would be too late
  endSearch();
  forgetTime();
  if (window.pageArgs.time === undefined) {
    window.golive();
    return;
  }
  emptyImage(); // a frame of what was shown may still be under way
  window.vcrLive = false;
  window.printSpeed();
  startSearch(window.pageArgs.time);
}

/** Waits for the camera first, which the host page may also find with functions of its own. */
function startSearch(text: string): void {
  const isWanted = () => !window.vcrLive && !window.isUnloaded;
  if (!isWanted()) return;
  const { kzweb, camera, WINDOW_START, WINDOW_END } = window;
  if (!kzweb?.IETF2Date || camera === -1) {
    waiting = window.setTimeout(startSearch, 100, text);
    return;
  }
  const time = kzweb.IETF2Date(text);
  if (time === -1) {
    window.displayErrorSpan(`"${text}" is no time that can be shown.`);
    return;
  }
  const [start, end] = [time.getTime() - WINDOW_START, time.getTime() + WINDOW_END];
  supervise({
    request: SEARCH_REQUEST,
    subject: `${camera.id} ${text}`,
    ask: (answer) => kzweb.startSearch(camera, start, end, '', answer),
    take(id: string | number, frames?: unknown) {
      if (!isWanted()) return void dropSearch(id);
      const isEmpty = frames === 0;
      if (id === -1 && !isEmpty) return `${SEARCH_REQUEST} has failed.`;
      if (isEmpty) window.displayErrorSpan('Nothing was recorded at that time.');
      window.onStartSearchComplete(id);
      if (id !== -1) matchViewer(id);
      return undefined;
    },
    drop: dropSearch,
    retry() {
      if (!isWanted()) return;
      window.camera = -1; // its log-in may have ended
      findCamera();
      startSearch(text);
    },
  });
}
