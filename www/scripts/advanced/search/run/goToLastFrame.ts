import { delay } from 'es-toolkit';
import { SearchStatusType } from '../../../api-v2/head/states';
import type { Callback } from '../../../api-v2/request/call';
import type { Search } from '../../../api-v2/video/Search';
import type { SearchStatus } from '../../../api-v2/video/searchRecords';

/** Milliseconds between two questions whether all frames are there. */
const PERIOD = 250;
/** So many questions in a row may fail. */
const MOST_FAILURES = 3;

/** Takes a new search to its last frame, which comes from the recorder after all others. Tells whether it stands there. */
export async function goToLastFrame(search: Search, isWanted: () => boolean): Promise<boolean> {
  for (let failures = 0; failures < MOST_FAILURES && isWanted(); await delay(PERIOD)) {
    const status = await answerOf<SearchStatus>((callback) => search.getStatus(callback));
    if (status?.status === SearchStatusType.unknown) failures = 0;
    else if (status && (await leap(search, status.frames - 1))) return true;
    else failures += 1;
  }
  return false;
}

const leap = async (search: Search, frames: number): Promise<boolean> =>
  (await answerOf<number>((callback) => search.step(callback, `+${Math.max(0, frames)}`))) !== undefined;

const answerOf = <Result>(operate: (callback: Callback<[Result]>) => void): Promise<Result | undefined> =>
  new Promise((resolve) => operate(({ success }, result) => resolve(success ? result : undefined)));
