import { FrameLimit, PAUSE } from '../../api-v2/util/feedImage';
import { noteFrame } from './display';
import { findCamera } from './lists';
import { isSearchAnswering, isSearchLost, resumeSearch } from './playback';
import { renewKey } from './resourceKey';
import { followSearch } from './sessions';
import { addressOf, emptyImage, isRecording } from './Viewer';

/** Shows the frame that has loaded, and asks for the next one. */
export function loadImage(resetErrorCount?: boolean | Event): void {
  followSearch();
  if (resetErrorCount instanceof Event) {
    noteFrame(askedAt);
    failures = 0;
  }
  stopWaiting();
  if (window.isPaused || window.isUnloaded) return;
  if (resetErrorCount !== false) {
    window.errorCount = 0;
    window.retryCount = 0;
    window.displayErrorSpan(''); // after a failure, the message stays until there is a frame
  }
  if (window.isCanvasSupported()) {
    if (!window.canvasTag) putCanvasInPlace();
    if (window.errorCount === 0) drawFrame();
  }
  const { camera, imgTag, search, c_W, c_H, c_Q } = window;
  if (!imgTag || camera === -1 || (search === -1 && isRecording())) return;
  if (resetErrorCount instanceof Event && search === -1 && limit.isUnseen()) {
    waitUnseen();
    return;
  }
  imgTag.src = addressOf(camera.pull(c_W, c_H, c_Q, search));
  limitFrame();
}

const limit = new FrameLimit();

/** A live frame shows what was to be seen then: one that the network has held up is no newer. */
let askedAt = new Date();
let frameTimer = 0;
let retryTimer = 0;

/** The next frame comes once somebody can see it, or when it is due. */
function waitUnseen(): void {
  retryTimer = window.setTimeout(() => (limit.isUnseen() ? waitUnseen() : window.loadImage(false)), PAUSE);
}

function limitFrame(): void {
  stopWaiting();
  askedAt = new Date();
  const address = window.imgTag?.src;
  frameTimer = window.setTimeout(() => {
    limit.end();
    failFrame();
    if (window.imgTag?.src === address) emptyImage(); // what still came would be old by now
  }, limit.begin() * window.MS_IN_SECONDS);
}

/** After so many failures, the log-in may have ended, or the camera be somewhere else. */
const DOUBTFUL_FAILURES = 5;
let failures = 0;

/** Milliseconds that `onImageError` has: the host page may have one of its own, which gives up. */
const HOST_PAGE_PATIENCE = 15_000;

function failFrame(): void {
  stopWaiting();
  if (window.isPaused || !window.imgTag?.getAttribute('src')) return; // nobody waits for it
  if (isSearchLost()) {
    resumeSearch();
    return;
  }
  if (!isSearchAnswering()) {
    renewKey();
    failures += 1;
    if (failures % DOUBTFUL_FAILURES === 0) findCamera();
  }
  retryTimer = window.setTimeout(() => window.loadImage(false), HOST_PAGE_PATIENCE);
  window.onImageError();
}

function stopWaiting(): void {
  clearTimeout(frameTimer);
  clearTimeout(retryTimer);
}

function putCanvasInPlace(): void {
  window.createCanvasTag();
  const { imgTag, canvasTag } = window;
  if (canvasTag && imgTag?.closest('#liveVideoSpan')) imgTag.replaceWith(canvasTag);
}

function drawFrame(): void {
  const { imgTag, canvasTag, canvasCtx } = window;
  if (!canvasTag || !canvasCtx || !imgTag?.naturalWidth) return; // nothing has loaded so far
  canvasTag.width = imgTag.naturalWidth;
  canvasTag.height = imgTag.naturalHeight;
  canvasCtx.drawImage(imgTag, 0, 0);
}

/** Milliseconds before a failed frame is asked for again; each further pause is twice as long. */
const FIRST_PAUSE = 500;

const FAILURE = 'The picture could not be loaded. Trying again.';
/** Live video fails with its connection. A recording also has gaps, and its next picture may come at any moment. */
const GAP = 'There is no picture at this time.';
const LONGEST_PAUSE = { live: 15_000, recorded: 2000 };

export function onImageError(): void {
  if (window.search !== -1) noteFrame(askedAt); // the message speaks of the time beside it
  const isGap = window.search !== -1 && isSearchAnswering();
  const longestPause = window.search === -1 ? LONGEST_PAUSE.live : LONGEST_PAUSE.recorded;
  window.errorCount += 1;
  window.displayErrorSpan(isGap ? GAP : FAILURE);
  stopWaiting();
  const pause = Math.min(FIRST_PAUSE * 2 ** (window.errorCount - 1), longestPause);
  retryTimer = window.setTimeout(() => window.loadImage(false), pause);
}

/** Has the frame image call what now stands in the place of the host page's own functions. */
export function updateLoadImagesHandlers(): void {
  const { imgTag } = window;
  if (!imgTag) {
    setTimeout(() => window.updateLoadImagesHandlers(), 500); // the host page is still starting
    return;
  }
  // A picture of one pixel is how some web services say that there is none.
  imgTag.onload = (event) => {
    limit.end();
    if (imgTag.naturalWidth > 1) window.loadImage(event);
    else failFrame();
  };
  imgTag.onerror = () => {
    limit.end();
    failFrame();
  };
  if (imgTag.getAttribute('src')) limitFrame(); // the host page has asked for it
}
