import type { DemoService } from '../../demo/DemoService';
import type { Answer, LoggedRequest } from '../../demo/steering';
import { waitFor } from '../../test/node/engines/waitFor';
import { urls } from '../../www/scripts/api-v2/head/urls';
import type { Case } from './Case';
import type { ClientName } from './clients';
import { nameOf, type RequestKind, type RequestName, type SoundRun } from './soundRun';

/** Milliseconds after which a request comes that is due once a minute. */
const LONGEST_POLL = 70_000;

const faults: Record<string, Answer> = {
  'HTTP 500': { status: 500, body: 'Internal Server Error' },
  silence: { fault: 'silence' },
  'a cut connection': { fault: 'drop' },
};
const listFaults: Record<string, Answer> = {
  'empty lists': { lists: 'empty' },
  'no lists': { lists: 'missing' },
};

/** Asked for once a minute, whatever page is open. */
const KEPT_UP: readonly string[] = [urls.login, urls.resourceKey];

/** Each path that a client asks for, failing in each way: at a start, and on each page that asks for it. */
export function createPathCases(client: ClientName, { atStart, onPages }: SoundRun): Case[] {
  const [first = '', ...others] = onPages.keys();
  const isOnMost = ({ path, action }: RequestName) => {
    const asking = [...onPages.values()].filter((kinds) =>
      kinds.some((kind) => kind.path === path && kind.action === action),
    );
    return asking.length > onPages.size / 2;
  };
  /** What all pages ask for fails on the first one alone. */
  const ownOf = (page: string) =>
    (onPages.get(page) ?? []).filter((kind) => !isOnMost(kind) && !KEPT_UP.includes(kind.path));

  const create = (moment: Case['moment'], kinds: readonly RequestKind[]) =>
    kinds.flatMap((kind) =>
      Object.entries({ ...faults, ...(kind.givesLists && listFaults) }).map(([way, answer]): Case => {
        const name = `${[kind.path, kind.action].filter(Boolean).join(' ')}, ${way}`;
        return { client, name, moment, disturb: (demo, wait) => fail(demo, kind, answer, wait) };
      }),
    );
  return [
    ...create('start', atStart),
    ...create({ page: first }, onPages.get(first) ?? []),
    ...others.flatMap((page) => create({ page }, ownOf(page))),
  ];
}

async function fail(
  demo: DemoService,
  { path, action }: RequestName,
  answer: Answer,
  wait: () => Promise<unknown>,
): Promise<void> {
  const isMet = expectRequest(demo, { path, action });
  demo.answer({ path, action }, answer);
  if (path === urls.video) demo.disturbStreams('cut'); // or nobody would ask for the next one
  await isMet;
  await wait();
  demo.release({ path, action });
}

/** Waits for the next request of a kind, from which the time of its fault counts. */
export async function expectRequest(demo: DemoService, { path, action }: RequestName): Promise<void> {
  const since = Date.now();
  const isWanted = (request: LoggedRequest) => request.time >= since && nameOf(request).action === action;
  await waitFor('a request', () => demo.requests(path).some(isWanted), LONGEST_POLL).catch(() => {});
}
