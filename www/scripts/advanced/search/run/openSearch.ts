import { delay } from 'es-toolkit';
import { SearchStatusType } from '../../../api-v2/head/states';
import type { Callback } from '../../../api-v2/request/call';
import { getSearch } from '../../../api-v2/search/getSearch';
import type { Search } from '../../../api-v2/video/Search';
import type { SearchStatus } from '../../../api-v2/video/searchRecords';
import type { Searched } from '../../core/records';
import { RecordingSession } from '../RecordingSession';
import type { Range } from './ranges';

/** Milliseconds between two questions whether all frames are there. */
const PERIOD = 250;
/** So many questions in a row may fail. */
const MOST_FAILURES = 3;

export type Opened =
  | { readonly is: 'failed'; readonly errorText?: string }
  | { readonly is: 'empty' }
  /** With the time of the frame at which it stands, where somebody comes from another search. */
  | { readonly is: 'ready'; readonly search: Search; readonly time?: Date };

type Order = {
  readonly searched: Searched;
  /** Between two instants. */
  readonly range: Range;
  /** In which somebody comes from another search: below 0, they want its last frame first. 0: they come from nowhere. */
  readonly direction: number;
  readonly isWanted: () => boolean;
  /** Is called once, if it is still wanted by then. */
  readonly onOpened: (opened: Opened) => void;
};

/** Has the web service open a search in a part of what was searched, and takes it to its first or its last frame. */
export function openSearch({ searched, range, direction, isWanted, onOpened }: Order) {
  const { server, cameras, audioInputs } = searched;
  const enter = async (search: Search): Promise<Opened> => {
    if (direction < 0 && !(await goToLastFrame(search, isWanted))) return { is: 'failed' };
    const time = direction && (await answerOf<Date>((callback) => search.getTime(callback)));
    return { is: 'ready', search, time: time || undefined };
  };
  const session = new RecordingSession<Search>(
    server,
    [...cameras, ...audioInputs],
    (callback, inputs) => getSearch(callback, inputs, range.start, range.end, true),
    async ({ success, errorText }, search) => {
      const hasFrames = search && (search.frames > 0 || search.frameInfo?.audio);
      const opened: Opened = success ? { is: 'empty' } : { is: 'failed', errorText };
      const result = hasFrames ? await enter(search) : opened;
      if (result.is !== 'ready') void session.end();
      if (isWanted()) onOpened(result);
    },
  );
  return session;
}

/** The last frame comes from the recorder after all others. Tells whether the search stands there. */
async function goToLastFrame(search: Search, isWanted: () => boolean): Promise<boolean> {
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
