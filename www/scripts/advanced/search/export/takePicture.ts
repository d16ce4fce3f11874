import { sleep } from '@brinmoor/renderer/parts';
import type { Search } from '../../../api-v2/video/Search';
import { state } from '../../state/state';
import { askSearch } from '../askSearch';

/** Milliseconds between two questions whether a search still plays, and after which nobody waits any more. */
const INTERVAL = 100;
const PATIENCE = 10_000;

/** A picture, and the time of the search that it is of. */
export type Taken<Picture> = { readonly picture: Picture; readonly time: Date };

/**
 * Takes the picture that a search shows now. Where it moves meanwhile, that of exactly the time that was read is asked for. Older web
 * services give no such thing, and so it is waited for until the search rests.
 * @param fetchPicture gives the picture of a time or, without one, that at which the search stands; nothing where there is none
 */
export async function takePicture<Picture>(
  search: Search,
  fetchPicture: (time?: Date) => Promise<Picture | undefined>,
): Promise<Taken<Picture | undefined>> {
  const signal = AbortSignal.timeout(PATIENCE);
  while (true) {
    // All at once and in this order: whatever the user does next comes after it, however slow the recorder is.
    const [isMoving, time, picture] = await Promise.all([
      isPlaying(search),
      readTime(search),
      fetchPicture(),
    ]);
    if (!isMoving && +(await readTime(search)) === +time) return { time, picture };
    const exact = await fetchPicture(time).catch(() => undefined);
    if (exact) return { time, picture: exact };
    do {
      // The user has gone on to another search, and so nobody else steers this one any more.
      if (search !== state.search) search.setSpeed(() => {}, 0);
      await sleep(INTERVAL, signal);
    } while (await isPlaying(search));
  }
}

const isPlaying = async (search: Search) =>
  need(await askSearch<boolean>((callback) => search.playing(callback)));
const readTime = async (search: Search) =>
  need(await askSearch<Date>((callback) => search.getTime(callback)));

function need<Result>(result: Result | undefined): Result {
  if (result === undefined) throw new Error('The search is gone, or says nothing.');
  return result;
}
