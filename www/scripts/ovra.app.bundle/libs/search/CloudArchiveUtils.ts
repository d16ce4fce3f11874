import { endingWith } from '@brinmoor/renderer/endingWith';
import * as KZWEB2 from '../../../api-v2';
import { needed, type Read, readList, recordOf, textOf } from '../../../api-v2/request/reading';
import { isWebAddress } from '../../types/ArchiveTarget';
import { ArchiveMetadata } from './ArchiveMetadata';

const cameraOf = recordOf({
  /** The cloud's own, by which clips and pictures are asked for. */
  id: needed(textOf),
  /** What `ArchiveCamera` has for its id. */
  mac_address: needed(textOf),
});

/** A camera as the cloud lists it. */
export type CloudCamera = Read<typeof cameraOf>;

/** `isWhole` says that no page was damaged, so that a camera that is missing isn't in the cloud. */
export type ListedCameras = { cameras: readonly CloudCamera[]; isWhole: boolean };

/** Of the replies that refuse something: too slow, and too often. */
const PASSING: readonly number[] = [408, 429];

/** Why a cloud archive gave nothing. It holds no address and no reply, so it may be logged. */
export class CloudArchiveError extends Error {
  /** @param status that of the HTTP reply; 0 without one that can be read */
  constructor(readonly status = 0) {
    super(status ? `The cloud archive has answered with ${status}.` : 'The cloud archive has not answered.');
  }

  /** Whether the same request would be refused again, as a log-in with a wrong password is. */
  get isRefusal(): boolean {
    return this.status >= 400 && this.status < 500 && !PASSING.includes(this.status);
  }
}

const MAX_PAGE_RESULTS = 256;

/** Pages without a list, after which no more are asked for: the last one may lie behind them. */
const MAX_DAMAGED_PAGES = 2;

/** Milliseconds on both sides of a span: the cloud leaves out clips that reach beyond what is asked for. */
const METADATA_LOOKAHEAD = 29_000;

/**
 * Talks to the search service of a cloud archive, whose address is the first argument of each. It knows its users by a
 * cookie, and gets nothing of the web service's tokens. What it refuses or leaves unanswered rejects with a
 * `CloudArchiveError`, as does what the signal ends.
 */
export const CloudArchiveUtils = {
  /** Posts nothing where the address isn't one of the web: the page's own web service would get the password. */
  async login(url: string, username: string, password: string, signal?: AbortSignal): Promise<void> {
    if (!isWebAddress(url)) throw new CloudArchiveError();
    await inTime(signal, (ending) =>
      send(`${url}/users/login`, ending, {
        method: 'POST',
        headers: { 'Content-Type': 'application/json' },
        body: JSON.stringify({ email: username, password }),
        // A redirect may lead to plain HTTP, and the browser would take the password along.
        redirect: url.toLowerCase().startsWith('https:') ? 'error' : 'follow',
      }),
    );
  },

  /** All that can be read. It rejects when a page isn't answered, and when a damaged one leaves nothing. */
  getCameras: (url: string, signal?: AbortSignal): Promise<ListedCameras> =>
    inTime(signal, async (ending) => {
      const cameras = new Map<string, CloudCamera>();
      let damagedPages = 0;
      for (let page = 1; damagedPages < MAX_DAMAGED_PAGES; page++) {
        const listed = await askForList(`${url}/cameras?count=${MAX_PAGE_RESULTS}&page=${page}`, ending);
        if (!listed) {
          damagedPages++;
          continue;
        }
        const known = cameras.size;
        for (const camera of readList({ cameras: listed }, 'cameras', cameraOf))
          cameras.set(camera.id, camera);
        // A service that doesn't know pages sends the same one for ever.
        if (listed.length !== MAX_PAGE_RESULTS || cameras.size === known) break;
      }
      if (damagedPages > 0 && cameras.size === 0) throw new CloudArchiveError();
      return { cameras: [...cameras.values()], isWhole: damagedPages === 0 };
    }),

  /** The clips of a camera in a span, and some around it. */
  getMetadata: (
    url: string,
    archiveId: string,
    start: Date,
    end: Date,
    signal?: AbortSignal,
  ): Promise<ArchiveMetadata> =>
    inTime(signal, async (ending) => {
      const from = new Date(start.getTime() - METADATA_LOOKAHEAD).toISOString();
      const to = new Date(end.getTime() + METADATA_LOOKAHEAD).toISOString();
      const query = new URLSearchParams({ start: from, stop: to });
      const clips = await askForList(`${pathOf(url, archiveId)}?${query}`, ending);
      if (!clips) throw new CloudArchiveError();
      return ArchiveMetadata.fromSource(url, archiveId, clips);
    }),

  /** The address of the picture that a camera has recorded at a time. Nothing is sent. */
  getSnapshotUrl: (url: string, archiveId: string, time: Date): string =>
    `${pathOf(url, archiveId)}/snapshot?time=${time.toISOString()}`,
};

const pathOf = (url: string, archiveId: string) => `${url}/cameras/${encodeURIComponent(archiveId)}/archives`;

/** Ends all requests of some work when they take longer than any call may, or when nobody wants them any more. */
async function inTime<Result>(
  signal: AbortSignal | undefined,
  work: (ending: AbortSignal) => Promise<Result>,
): Promise<Result> {
  const ending = endingWith(signal);
  const timer = setTimeout(() => ending.abort(), KZWEB2.config.requestTimeout);
  try {
    return await work(ending.signal);
  } finally {
    clearTimeout(timer);
    ending.abort(); // frees the connection of a reply that nobody reads
  }
}

async function send(address: string, signal: AbortSignal, init?: RequestInit): Promise<string> {
  try {
    const response = await fetch(address, { credentials: 'include', cache: 'no-store', signal, ...init });
    if (!response.ok) throw new CloudArchiveError(response.status);
    return await response.text();
  } catch (error) {
    throw error instanceof CloudArchiveError ? error : new CloudArchiveError(); // the browser's names the address
  }
}

/** What a reply lists. One without a list is no empty one, and gives nothing. */
async function askForList(address: string, signal: AbortSignal): Promise<readonly unknown[] | undefined> {
  const text = await send(address, signal);
  try {
    const { message }: { message: unknown } = JSON.parse(text);
    return Array.isArray(message) ? message : undefined;
  } catch {
    return undefined; // what isn't JSON holds no list either
  }
}
