import { delay } from 'es-toolkit';
import { config } from '../../../api-v2/head/config';
import { getSearch } from '../../../api-v2/search/getSearch';
import { isRetrieving } from '../../../api-v2/video/isRetrieving';
import type { Search } from '../../../api-v2/video/Search';
import type { SearchStatus } from '../../../api-v2/video/searchRecords';
import type { Searched } from '../../core/records';
import { askSearch } from '../askSearch';
import { OUT_OF_TIME, RecordingSession } from '../RecordingSession';
import type { Range } from './ranges';

/** Milliseconds between two questions whether all frames are there. */
const PERIOD = 250;
/** So many questions in a row may fail. */
const MOST_FAILURES = 3;

type Failure = { readonly is: 'failed'; readonly errorText?: string };

export type Opened =
  | Failure
  | { readonly is: 'empty' }
  /** With the time of the frame at which it stands, where somebody comes from another search. */
  | { readonly is: 'ready'; readonly search: Search; readonly time?: Date };

type Order = {
  readonly searched: Searched;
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
    const failure = direction < 0 && (await goToLastFrame(search, isWanted));
    if (failure) return failure;
    const time = direction && (await askSearch<Date>((callback) => search.getTime(callback)));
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

/** The last frame comes from the recorder after all others. Tells why the search doesn't stand there, if so. */
async function goToLastFrame(search: Search, isWanted: () => boolean): Promise<Failure | undefined> {
  const { openingTimeout } = config;
  const startedAt = performance.now();
  for (let failures = 0; failures < MOST_FAILURES && isWanted(); await delay(PERIOD)) {
    const status = await askSearch<SearchStatus>((callback) => search.getStatus(callback));
    if (status && isRetrieving(status)) {
      if (performance.now() - startedAt > openingTimeout) return { is: 'failed', errorText: OUT_OF_TIME };
      failures = 0;
    } else if (status && (await leap(search, status.frames - 1))) return undefined;
    else failures += 1;
  }
  return { is: 'failed' };
}

const leap = async (search: Search, frames: number): Promise<boolean> =>
  (await askSearch<number>((callback) => search.step(callback, `+${Math.max(0, frames)}`))) !== undefined;
