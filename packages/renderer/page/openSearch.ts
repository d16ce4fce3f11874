import { urls } from '../../../www/scripts/api-v2/head/urls';
import { Date2IETF } from '../../../www/scripts/api-v2/util/dates';
import type { SearchSourceRange } from '../index';
import type { Camera } from './sources';

type SearchReply = {
  search_id?: string;
  errorText?: string;
  videoInfo?: { deviceId: string; clips: { startTime: string; endTime: string }[] }[];
};

export type Search = { id: string; rangesOf(camera: Camera): SearchSourceRange[]; close(): void };

/** Opens a search of some cameras on their recorder. */
export async function openSearch(
  cameras: readonly Camera[],
  { start, end }: SearchSourceRange,
  key: string,
): Promise<Search> {
  const [{ host = '', session = '' } = {}] = cameras;
  const query = new URLSearchParams({
    s: session,
    start: Date2IETF(start),
    end: Date2IETF(end),
    output: 'json',
    key,
  });
  for (const { id } of cameras) query.append('camera', `${id}`);
  const reply: SearchReply = await (await fetch(`${host}${urls.search}?${query}`)).json();
  const { search_id: id, videoInfo = [] } = reply;
  if (!id) throw new Error(`The search could not be opened. ${reply.errorText ?? ''}`);
  return {
    id,
    rangesOf: (camera) =>
      videoInfo
        .filter(({ deviceId }) => deviceId === `${camera.id}`)
        .flatMap(({ clips }) =>
          clips.map((clip) => ({ start: new Date(clip.startTime), end: new Date(clip.endTime) })),
        ),
    // One that can't be ended runs out by itself.
    close: () => void fetch(`${host}${urls.logout}?s=${id}`, { keepalive: true }).catch(() => undefined),
  };
}
