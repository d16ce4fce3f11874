import { Refusal } from './Refusal';
import type { Search } from './Search';
import type { Site } from './Site';
import type { Recorder } from './site/records';

/** The search that a request names; where pictures are asked for, it must be one of their recorder. */
export const findSearch = (site: Site, data: URLSearchParams, recorder?: Recorder): Search =>
  searchOf(site, data.get('search_id'), recorder);

/** The same by its id, for the requests that name it as their session. */
export function searchOf(site: Site, id: string | null, recorder?: Recorder): Search {
  const session = site.sessions.use(id ?? '');
  if (!session?.search || (recorder && session.recorder !== recorder))
    throw new Refusal('Unknown search', 403);
  return session.search;
}
