import { setTimeout as sleep } from 'node:timers/promises';
import { uniqBy } from 'es-toolkit';
import type { Response } from 'playwright';
import { actionOf } from '../../demo/SteeredPaths';
import type { LoggedRequest } from '../../demo/steering';
import { pages } from '../../www/scripts/api-v2/head/pages';
import { urls } from '../../www/scripts/api-v2/head/urls';
import { countAtRest } from './countAtRest';
import type { Descriptions, Visit } from './Visit';

/** Requests that ask for the same thing, such as those for a list. */
export type RequestName = { path: string; action: string };
export type RequestKind = RequestName & { givesLists: boolean };

/** What a client is like when all is well: what each page says, and what it asks for. */
export type SoundRun = {
  descriptions: Descriptions;
  /** At a start. */
  atStart: readonly RequestKind[];
  /** While a page is open, by its name. */
  onPages: ReadonlyMap<string, readonly RequestKind[]>;
  /** How many requests the first page sends in a minute at rest, without those for pictures. */
  requestsPerMinute: number;
};

/** Milliseconds in which most polls come. Some are due once a minute, but these are the same on all pages. */
const POLLING_TIME = 6000;

/** Neither a file nor what the page before has sent at its end. */
const isOperation = ({ path }: LoggedRequest) =>
  /\.web(\/|$)/.test(path) && path !== pages.advanced && path !== urls.logout;

export const nameOf = ({ method, path, query, form }: LoggedRequest): RequestName => {
  const data = new URLSearchParams([...query, ...form]);
  return { path, action: actionOf({ path, method, data }) };
};

/** Visits every page while all is well. */
export async function watchSoundRun(visit: Visit): Promise<SoundRun> {
  const { demo, page } = visit;
  const withLists = new Set<string>();
  const noteLists = async (response: Response) => {
    const path = response.url().slice(demo.url.length).split('?', 1)[0] ?? '';
    const reply: unknown = await response.json().catch(() => undefined);
    if (reply && Object.values(reply).some(Array.isArray)) withLists.add(path);
  };
  page.on('response', noteLists);

  const takeKinds = (): readonly RequestKind[] => {
    const requests = demo.requests().filter(isOperation);
    demo.forgetRequests();
    const kinds = uniqBy(requests.map(nameOf), ({ path, action }) => `${path} ${action}`);
    return kinds.map((kind) => ({ ...kind, givesLists: withLists.has(kind.path) }));
  };
  let atStart: readonly RequestKind[] | undefined;
  let requestsPerMinute = 0;
  const onPages = new Map<string, readonly RequestKind[]>();
  demo.forgetRequests();
  const descriptions = await visit.readAll(async (name) => {
    if (atStart) {
      await sleep(POLLING_TIME);
    } else {
      atStart = takeKinds();
      requestsPerMinute = await countAtRest(demo);
    }
    onPages.set(name, takeKinds());
  });
  return { descriptions, atStart: atStart ?? [], onPages, requestsPerMinute };
}
