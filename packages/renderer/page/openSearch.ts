/*
 * Opens one search for all given cameras and wraps it, so that callers see an id, the clips of
 * each camera and a way to close it. Whoever opens a search has to close it.
 */
import * as KZWEB2 from '../../../www/scripts/api-v2';
import type { SearchSourceRange } from '../index';
import { ask } from './ask';
import type { Camera } from './sources';

export type Search = { id: string; rangesOf(camera: Camera): SearchSourceRange[]; close(): void };

/** Opens a search of some cameras on their recorder. */
export async function openSearch(
  server: KZWEB2.Server,
  cameras: readonly Camera[],
  { start, end }: SearchSourceRange,
): Promise<Search> {
  const inputs = cameras.map(({ id }) => new KZWEB2.Camera(server, id));
  const [search] = await ask<[KZWEB2.Search]>((callback) => KZWEB2.getSearch(callback, inputs, start, end));
  return {
    id: search.searchId,
    // A fresh array each time, empty where the search knows nothing of the camera. Ids must match
    // in type as well.
    rangesOf: ({ id }) => [
      ...(search.videoInformation?.find(({ camera }) => camera?.id === id)?.clips ?? []),
    ],
    close: () => search.logout(),
  };
}
