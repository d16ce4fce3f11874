export { PlaybackState } from './PlaybackState';
export type { SearchSourceRange, Source } from './Source';
