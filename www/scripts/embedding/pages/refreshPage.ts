/** Shows one picture of the web service, and loads it again every few seconds. */
import { NO_PICTURE } from '../../api-v2/util/feedImage';

declare global {
  interface Window {
    /** The address of the picture, which has a query already. */
    u: string;
    /** Seconds until it is loaded again; 0 for never. */
    r: number;
    /** Set by a page that loads the picture anew by itself. */
    hasOnLoad: boolean;
    BodyLoad(): void;
    ImageLoad(): void;
    getDOMElementById(id: string): HTMLElement | null;
    isDefined(feature: unknown): boolean;
  }
}

/**
 * Milliseconds after which a picture has failed: with a web service that hangs, the last one would pass for the present. A slow
 * network needs most of that time.
 */
const PATIENCE = 60_000;

let next: number | undefined;

function loadIn(milliseconds: number): void {
  clearTimeout(next);
  next = window.setTimeout(() => window.ImageLoad(), milliseconds);
}

/** Ends the wait for the picture that was asked for last. */
let stopWaiting = () => {};

/** Loads the next picture a period after this one was asked for, but not while it is still under way. */
function waitFor(picture: HTMLElement | null): void {
  const period = window.r * 1000;
  const asked = performance.now();
  const wait = new AbortController();
  stopWaiting = () => wait.abort();
  const follow = () => loadIn(asked + period - performance.now());
  for (const end of ['load', 'error']) picture?.addEventListener(end, follow, { signal: wait.signal });
  clearTimeout(next);
  next = window.setTimeout(() => picture?.setAttribute('src', NO_PICTURE), PATIENCE);
}

Object.assign(window, {
  hasOnLoad: false,

  BodyLoad() {
    if (window.r > 0) loadIn(window.r * 1000);
  },

  ImageLoad() {
    stopWaiting();
    const image = window.getDOMElementById('Image');
    if (image instanceof HTMLImageElement) image.src = `${window.u};${Date.now()}`;
    if (!window.hasOnLoad && window.r > 0) waitFor(image);
  },

  getDOMElementById: (id: string) => document.getElementById(id),

  isDefined: (feature: unknown) => feature !== undefined && feature !== null,
});
