/*
 * Fallback functions that are put on `window` under those names which the page has not defined
 * itself. They keep their state in globals and call each other through `window`, so that a page's
 * own version of one is used by the rest. Starting live video or a found search ends in
 * `window.loadImage`, while messages, speed and styles go to elements that may be absent.
 */
import { updatePrintDateInterval } from './display';
import { onImageError } from './frames';
import { getServerList } from './lists';
import { cancelLastXSSRequest, resetXSSErrorHandler } from './supervision';
import type { Supplements } from './Viewer';

const container = () => document.getElementById('liveVideoSpan');
const errorSpan = () => container()?.querySelector('#errorSpan');

/** What the viewer needs of a host page, for those that lack it. */
export const supplements: Supplements = {
  updatePrintDateInterval,
  resetXSSErrorHandler,
  cancelLastXSSRequest,
  onImageError,
  getServerList,

  displayErrorSpan(text) {
    // An empty text clears a message that is there, but creates no element for it.
    if (text && !errorSpan()) window.createErrorSpan();
    const span = errorSpan();
    // The element is an alert, and writing the same text again could have it announced again.
    if (span && span.textContent !== text) span.textContent = text;
  },

  createErrorSpan() {
    const span = document.createElement('span');
    span.id = 'errorSpan';
    span.setAttribute('role', 'alert');
    container()?.prepend(span);
  },

  isCanvasSupported: () => true,

  createCanvasTag() {
    window.canvasTag = document.createElement('canvas');
    window.canvasCtx = window.canvasTag.getContext('2d');
  },

  onStartSearchComplete(searchId) {
    window.search = searchId;
    // Without a search there is no frame to load, and `isPaused` stays as it was.
    if (searchId === -1) return;
    window.isPaused = false;
    window.loadImage();
    window.printDate();
  },

  // Of a name given twice the last value counts. A missing `time` is undefined, which
  // `initPlayback` takes as live video.
  getArgs: () => Object.fromEntries(new URLSearchParams(location.search)),

  golive() {
    window.search = -1;
    window.vcrLive = true;
    window.isPaused = false;
    window.loadImage();
  },

  pause() {
    window.isPaused = true;
    if (window.search !== -1) window.kzweb.playspeed(window.search, 0, () => {}); // else it would play on unseen
  },

  printSpeed() {
    const display = document.getElementById('cameraSpeed');
    if (display) display.textContent = `${window.vcrSpeed}x`;
  },

  setSize() {
    // A width of 0, as in a hidden frame, keeps the former one.
    window.c_W = window.innerWidth || window.c_W;
    window.c_H = 0; // left to the web service, so that the picture keeps its shape
  },

  setDateStyle(style) {
    const display = document.getElementById('cameraTime');
    if (display) display.className = style;
  },

  clearError() {
    window.errT = -1;
    document.getElementById('camStat')?.replaceChildren();
  },
};
