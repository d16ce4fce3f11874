import type { Camera } from '../kzweb/Camera';
import type { Kzweb } from '../kzweb/index';

/** What the viewer of a host page and these customisations share, as globals of the page. */
export type ViewerState = {
  /** The address of the web service. */
  kz_URL: string;
  /** What is shown; -1 until it is found. */
  camera: Camera | -1;
  /** The search whose video is shown; -1 for live video. */
  search: string | number;
  isPaused: boolean;
  /** One frame is wanted while the viewer is paused. */
  isStep: boolean;
  /** -1 while none runs. */
  dateTimer: number;
  errorCount: number;
  retryCount: number;
  /** Loads each frame. */
  imgTag: HTMLImageElement | undefined;
  canvasTag: HTMLCanvasElement | undefined;
  canvasCtx: CanvasRenderingContext2D | null;
  c_W: number;
  c_H: number;
  /** From 1 to 10. */
  c_Q: number;
  /** What requests call the camera's recorder: a session, or its id where it needs no log-in. */
  s_I: string;
  /** The id of the wanted camera. */
  vmsCameraUID: string | number;
  /** `time`: the recorded time to be shown, in place of live video. */
  pageArgs: { time?: string; slot?: string };
  slot: string;
  vcrSpeed: number;
  vcrState: unknown;
  vcrLive: boolean;
  PLAY: unknown;
  m_playbackTime: string;
  m_frameTime: string;
  argsTime: string;
  /** The request under supervision. */
  XSSRequest: string;
  XSSRequestSuccess: boolean;
  XSSRequestTimeout: number;
  XSSRequestTimeoutInterval: number;
  XSSRequestMaxErrors: number;
  XSSRequestErrorCount: number;
  MS_IN_SECONDS: number;
  /** Milliseconds that a search reaches back before the wanted time, and beyond it. */
  WINDOW_START: number;
  WINDOW_END: number;
  isUnloaded: boolean;
  /** Clears the error text; -1 while none waits, and -2 before there has been any. */
  errT: number;
};

/** These take the place of the host page's own. */
export type Replacements = {
  wireUpHostCustomizations(): void;
  updateLoadImagesHandlers(): void;
  printDate(): void;
  loadImage(resetErrorCount?: boolean | Event): void;
  setXSSErrorHandler(request: string, retry: () => void): void;
  getCameraList(): void;
  getPTZPresets(): void;
  initPlayback(): void;
  loadCamera(): void;
  unloadViewer(): void;
  showError(message: string): void;
};

/** These are the host page's, and only come from here where it lacks them. */
export type Supplements = {
  updatePrintDateInterval(): void;
  resetXSSErrorHandler(): void;
  cancelLastXSSRequest(): void;
  displayErrorSpan(text: string): void;
  createErrorSpan(): void;
  isCanvasSupported(): boolean;
  createCanvasTag(): void;
  onImageError(): void;
  onStartSearchComplete(searchId: string | number): void;
  getServerList(): void;
  getArgs(): ViewerState['pageArgs'];
  golive(): void;
  pause(): void;
  printSpeed(): void;
  setSize(): void;
  setDateStyle(style: string): void;
  clearError(): void;
};

/** What is used of the newer client library. */
export type Service = { getResourceKey(callback: (status: unknown, key?: string) => void): void };

declare global {
  interface Window extends ViewerState, Replacements, Supplements {
    kzweb: Kzweb;
    /** The newer client library. As a rule, it has loaded these customisations. */
    KZWEB2?: { Service: new (address: string) => Service };
    /** Tells the client library that the customisations are there. */
    hostcustomizations: Replacements;
  }
}

/** The values with which a viewer starts, as far as the host page sets none. */
export const initialState: Omit<ViewerState, 'kz_URL'> = {
  camera: -1,
  search: -1,
  isPaused: false,
  isStep: false,
  dateTimer: -1,
  errorCount: 0,
  retryCount: 0,
  imgTag: undefined,
  canvasTag: undefined,
  canvasCtx: null,
  c_W: 640,
  c_H: 480,
  c_Q: 7,
  s_I: '',
  vmsCameraUID: '',
  pageArgs: {},
  slot: '',
  vcrSpeed: 1,
  vcrState: 'PLAY',
  vcrLive: false,
  PLAY: 'PLAY',
  m_playbackTime: '',
  m_frameTime: '',
  argsTime: '',
  XSSRequest: '',
  XSSRequestSuccess: true,
  XSSRequestTimeout: 0,
  XSSRequestTimeoutInterval: 5,
  XSSRequestMaxErrors: 5,
  XSSRequestErrorCount: 0,
  MS_IN_SECONDS: 1000,
  WINDOW_START: 30_000,
  WINDOW_END: 5 * 60_000,
  isUnloaded: false,
  errT: -2,
};

/** An address of the web service, whether or not its own ends in "/". */
export const addressOf = (path: string): string =>
  `${window.kz_URL.replace(/\/+$/, '')}/${path.replace(/^\/+/, '')}`;

/** Keeps what is known of the present web service, and begins anew once the host page has turned to another one. */
export function keepForService<Known>(begin: () => Known): () => Known {
  let kept: { address: string; known: Known } | undefined;
  return () => {
    const address = addressOf('');
    if (kept?.address !== address) kept = { address, known: begin() };
    return kept.known;
  };
}

/** Whether recorded video is wanted, also while there is none yet. */
export const isRecording = (): boolean => window.pageArgs.time !== undefined && !window.vcrLive;

export const isWanted = ({ id }: Camera): boolean => `${id}` === `${window.vmsCameraUID}`;

/** Whether the viewer knows all that the wanted picture comes from, so that it shows it or tells itself why not. */
export function isComplete(): boolean {
  const { camera, search } = window;
  return camera !== -1 && isWanted(camera) && (search !== -1 || !isRecording());
}

/** Lets go of the frame that is shown or under way. */
export const emptyImage = (): void => window.imgTag?.removeAttribute('src');
