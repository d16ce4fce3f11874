/** The parts of the renderer that also serve a client without React. */
export { Delay } from './engines/Delay';
export { type JpegTask, JpegViewer } from './engines/jpeg/JpegViewer';
export { readJpeg, readPicture } from './engines/jpeg/readJpeg';
export { request } from './network/request';
export { StreamFailure } from './network/StreamFailure';
export { shrinkToFit, stretchOf } from './screen/geometry';
export { pauseAfter } from './timing/pauses';
export { sleep } from './timing/sleep';
export { frameIntervalOf } from './timing/sourceTimes';
export { Watchdog } from './timing/Watchdog';
export { PATIENCE, RETRY, SIZE_REST, UNKNOWN_FRAME_RATE } from './tuning';
