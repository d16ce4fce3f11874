import { askAs } from '@brinmoor/chain/wish';
import { delay, uniq } from 'es-toolkit';
import * as KZWEB2 from '../../../api-v2';
import { beginView } from '../../../api-v2/camera/beginView';
import type { SearchResult } from '../../actions/SearchActions';
import { holdSearchSession, type SearchSession } from '../../actions/searchSessions';
import { Logger } from '../../libs/Logger';
import { isStillThere } from '../../stores/aggregators/listedItems';
import { REFUSALS } from '../../stores/aggregators/may';
import { AudioDevice } from '../../types/AudioDevice';
import { type Camera, toCamera } from '../../types/Camera';
import { checkLogin } from './checkLogin';
import { SearchError, SearchRefusal } from './SearchError';

const logger = Logger.getLogger('Search');

/** What a recorder can search. */
export type Input = KZWEB2.Camera | KZWEB2.AudioDevice;

type Findings = SearchResult['nvr'] & Pick<SearchResult, 'digitalPtz'>;

/**
 * Searches recordings on their recorder. Digital-PTZ views are searched through their cameras, and made anew within the
 * search.
 *
 * @param signal ends all that was opened, also where the other half has failed
 * @param needsViews none are needed before it is known that this search will be played
 */
export async function createNvrSearch(
  sources: readonly Input[],
  start: Date,
  end: Date,
  signal: AbortSignal,
  needsViews: boolean,
): Promise<Findings> {
  if (sources.length === 0) return { search: null, metadata: null, digitalPtz: new Map() };
  const searchWithViews = async () => {
    const search = await openSearch(sources, start, end, signal);
    return { search, digitalPtz: needsViews ? await createViews(sources, search) : new Map() };
  };
  const [found, metadata] = await openBoth(searchWithViews(), openMetadata(sources, start, end, signal));
  return { ...found, metadata };
}

/** Milliseconds for which a search that has failed waits for what its timeline says. */
const TIMELINE_PATIENCE = 3000;

/** Waits for a search and its timeline. Where the right to search is missing, both are refused, and only the timeline says why. */
export async function openBoth<Found>(
  search: Promise<Found>,
  timeline: Promise<KZWEB2.Metadata>,
): Promise<[Found, KZWEB2.Metadata]> {
  try {
    return await Promise.all([search, timeline]);
  } catch (reason) {
    const told = await Promise.race([timeline.catch((refusal) => refusal), delay(TIMELINE_PATIENCE)]);
    throw told instanceof SearchRefusal ? told : reason;
  }
}

export async function openMetadata(
  sources: readonly Input[],
  start: Date,
  end: Date,
  signal: AbortSignal,
): Promise<KZWEB2.Metadata> {
  const isLoginHeld = watchLogin(sources[0]?.server);
  try {
    return await open((callback) => KZWEB2.getMetadata(callback, toInputs(sources), start, end), signal);
  } catch (reason) {
    // A recorder that has lost the log-in, as by a restart, refuses in the same way.
    const isTrue = !(reason instanceof SearchRefusal) || (await isLoginHeld());
    throw isTrue ? reason : new SearchError(KZ._('An error occurred.'));
  }
}

/** Gives a way to find out whether a recorder still knows the log-in of now. Where it wants none, there is none to lose. */
function watchLogin(server: KZWEB2.Server | undefined): () => Promise<boolean> {
  const sessionId = server?.sessionId;
  return async () =>
    server?.sessionId === sessionId && (!server?.isLoggedIn() || (await checkLogin(server)) === 'holds');
}

export async function openSearch(
  sources: readonly Input[],
  start: Date,
  end: Date,
  signal: AbortSignal,
): Promise<KZWEB2.Search> {
  const search = await open<KZWEB2.Search>(
    (callback) => KZWEB2.getSearch(callback, toInputs(sources), start, end, false),
    signal,
  );
  const videoInformation = search.videoInformation?.map(
    ({ camera, clips }) => new KZWEB2.SearchVideoInfo(camera, clips.filter(hasLength)),
  );
  return Object.assign(search, { videoInformation });
}

const hasLength = ({ start, end }: KZWEB2.SearchVideoClipInfo) => start.getTime() !== end.getTime();

/**
 * Recorders record cameras, and no views of them. One that was deleted since the search began takes the others along with it: it is
 * left out once that is certain, since a recorder that has restarted finds its cameras little by little.
 */
function toInputs(sources: readonly Input[]): readonly Input[] {
  const inputs = uniq(
    sources.map((source) => (source instanceof KZWEB2.Camera ? source.sourceCamera : source)),
  );
  const left = inputs.filter((input) =>
    isStillThere(input instanceof KZWEB2.Camera ? toCamera(input) : new AudioDevice(input)),
  );
  return left.length > 0 ? left : inputs;
}

/** What the client library says of a search that has failed. */
const REASONS: readonly string[] = [
  KZ.N_('A timeout has occurred requesting the search.'),
  KZ.N_('A timeout has occurred requesting metadata.'),
  KZ.N_('An error occurred.'),
];

/** A web service may have words of its own. */
const explain = (reason: string): SearchError =>
  reason === REFUSALS.search
    ? new SearchRefusal(KZ._(REFUSALS.search))
    : new SearchError(REASONS.includes(reason) ? KZ._(reason) : reason);

const open = <Session extends SearchSession>(
  ask: (callback: KZWEB2.Callback<[Session]>) => void,
  signal: AbortSignal,
): Promise<Session> =>
  new Promise((resolve, reject) => {
    const take: KZWEB2.Callback<[Session]> = ({ errorText }, session) => {
      if (!session) return reject(explain(errorText));
      holdSearchSession(session, signal);
      resolve(session);
    };
    askAs({ isWanted: () => !signal.aborted }, () => ask(take));
  });

/** By the view that was searched. One that the recorder doesn't make is missing. */
async function createViews(
  sources: readonly Input[],
  { searchId }: KZWEB2.Search,
): Promise<SearchResult['digitalPtz']> {
  const created = new Map<KZWEB2.Camera, Camera>();
  const create = async (view: KZWEB2.Camera) => {
    try {
      created.set(view, toCamera(await createView(view, searchId)));
    } catch (reason) {
      logger.error('Failed to create digital ptz camera', String(reason));
    }
  };
  const cameras = sources.filter((source) => source instanceof KZWEB2.Camera);
  await Promise.all(cameras.filter((camera) => camera.sourceCamera !== camera).map(create));
  return created;
}

/** It begins where the other one looks, and goes its own way from there. */
const createView = ({ sourceCamera, digitalPtzView }: KZWEB2.Camera, searchId: string) =>
  new Promise<KZWEB2.Camera>((resolve, reject) => {
    beginView(
      sourceCamera,
      new KZWEB2.DigitalPtzView(digitalPtzView?.kind ?? '', digitalPtzView?.start),
      ({ errorText }, camera) => (camera ? resolve(camera) : reject(errorText)),
      searchId,
    );
  });
