import { emptyClock } from './display';
import { findCamera } from './lists';
import { forgetSearch, matchViewer } from './playback';
import { renewKey } from './resourceKey';
import { dropSearch, endSearch } from './sessions';
import { endAllSupervision, retryLater, supervise } from './supervision';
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
  renewKey(); // that of the host page may be as old as the page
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

let waiting = 0;

/** Another one for each time that the user wants: what was found for an earlier one comes too late. */
let wish = {};

/** Shows recorded video where the page's arguments name a time, and else live video. */
export function initPlayback(): void {
  const own = {};
  wish = own;
  clearTimeout(waiting);
  const { time: text } = window.pageArgs;
  if (text === undefined) {
    window.golive();
    return;
  }
  window.vcrLive = false;
  window.printSpeed();
  const { kzweb, camera, WINDOW_START, WINDOW_END } = window;
  if (!kzweb?.IETF2Date || camera === -1) {
    waiting = window.setTimeout(() => window.vcrLive || window.initPlayback(), 100);
    return;
  }
  const time = kzweb.IETF2Date(text);
  if (time === -1) {
    window.displayErrorSpan(`"${text}" is no time that can be shown.`);
    return;
  }
  const [start, end] = [time.getTime() - WINDOW_START, time.getTime() + WINDOW_END];
  const isWanted = () => wish === own && !window.vcrLive && !window.isUnloaded;
  const request = '[startSearch]';
  const retry = () => {
    if (!isWanted()) return;
    findCamera(); // its log-in may have ended
    window.initPlayback();
  };
  const take = (id: string | number, frames?: unknown) => {
    if (!isWanted()) return dropSearch(id);
    const isEmpty = frames === 0;
    if (id === -1 && !isEmpty) return retryLater(request, `${request} has failed.`, retry);
    if (isEmpty) window.displayErrorSpan('Nothing was recorded at that time.');
    window.onStartSearchComplete(id);
    if (id !== -1) matchViewer(id);
  };
  supervise({
    request,
    subject: `${camera.id} ${text}`,
    retry,
    ask: (answer) => kzweb.startSearch(camera, start, end, '', answer),
    take,
    drop: dropSearch,
  });
}
