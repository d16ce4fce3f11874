/** Plays one camera or sixteen, live or recorded. README.md shows how. */
export { Player, type PlayerHandle, type PlayerProps } from './components/Player';
export { PlayerGroup, type PlayerGroupProps } from './components/PlayerGroup';
export {
  RendererContextWrapper,
  type RendererContextWrapperProps,
} from './components/RendererContextWrapper';
export { type EngineId, type FrameClock, PLAYBACK_ENGINES } from './engines/Engine';
export { readJpeg, readPicture } from './engines/jpeg/readJpeg';
export type { Frame } from './Frame';
export type { PlaybackClock } from './groups/Clock';
export type { LegacySearchPlayerGroupHandle, PlayerGroupHandle } from './groups/handles';
export { followConnection, noteNewNetwork } from './network/newNetwork';
export { request } from './network/request';
export { StreamFailure } from './network/StreamFailure';
export { PlaybackState } from './PlaybackState';
export { type ROI, ROI_SCALING_MAX, ROI_SCALING_MIN } from './ROI';
export type { SearchSourceRange, Source } from './Source';
export { dimensions2Cif, transformOf } from './screen/geometry';
export { frameIntervalOf } from './timing/sourceTimes';
