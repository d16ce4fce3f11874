import { SearchStatusType } from '../head/states';
import type { SearchStatus } from './searchRecords';

/** Whether frames of a search are still to come. Not every web service says so once it has them all. */
export const isRetrieving = ({ status, frames, totalFrames }: SearchStatus): boolean =>
  status === SearchStatusType.unknown && (totalFrames === 0 || frames < totalFrames);
