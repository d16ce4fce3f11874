import { emptyClock } from './display';
import { emptyImage } from './frames';
import { dropSearch, followSearch } from './sessions';
import { retryLater, supervise } from './supervision';
import { addressOf } from './Viewer';

/** Starts the viewer with the camera and the arguments that the page has by now. */
export function loadCamera(): void {
  if (!window.kzweb) {
    setTimeout(() => window.loadCamera(), 100);
    return;
  }
  window.onresize = () => window.setSize();
  window.camera = -1;
  window.search = -1;
  followSearch();
  emptyClock();
  emptyImage(); // its last frame may still be under way
  createFrameImage();
  window.kzweb.setXSS(addressOf(''));
  window.getServerList();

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

/** Shows recorded video where the page's arguments name a time, and else live video. */
export function initPlayback(): void {
  const { time: text } = window.pageArgs;
  if (text === undefined) {
    window.golive();
    return;
  }
  window.printSpeed();
  const { kzweb, camera, WINDOW_START, WINDOW_END } = window;
  clearTimeout(waiting);
  if (!kzweb?.IETF2Date || camera === -1) {
    waiting = window.setTimeout(() => window.initPlayback(), 100);
    return;
  }
  const time = kzweb.IETF2Date(text);
  if (time === -1) {
    window.displayErrorSpan(`"${text}" is no time that can be shown.`);
    return;
  }
  const [start, end] = [time.getTime() - WINDOW_START, time.getTime() + WINDOW_END];
  const isWanted = () => window.camera === camera && !window.vcrLive && !window.isUnloaded;
  const request = '[startSearch]';
  const searchAgain = () => {
    if (isWanted()) window.initPlayback();
  };
  const take = (id: string | number, frames?: unknown) => {
    if (!isWanted()) return dropSearch(id);
    if (id === -1) {
      const isEmpty = frames === 0;
      window.displayErrorSpan(isEmpty ? 'Nothing was recorded at that time.' : `${request} has failed.`);
      if (!isEmpty) return retryLater(searchAgain);
    }
    window.onStartSearchComplete(id);
  };
  supervise(request, searchAgain, (answer) => kzweb.startSearch(camera, start, end, '', answer), take);
}
