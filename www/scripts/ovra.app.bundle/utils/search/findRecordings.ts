import { joinSpans, type Spanning } from '@brinmoor/recordings';
import { endingWith } from '@brinmoor/renderer/endingWith';
import { delay, once } from 'es-toolkit';
import * as KZWEB2 from '../../../api-v2';
import { isNewSearch, type SearchRequest, type SearchResult } from '../../actions/SearchActions';
import { Logger } from '../../libs/Logger';
import { findSettled, inquire } from '../../libs/search/Coverage';
import { SPREAD } from '../../libs/search/lastPicture';
import { Metadata } from '../../libs/search/Metadata';
import ClockStore from '../../stores/ClockStore';
import { ArchiveCamera } from '../../types/ArchiveCamera';
import { toCamera, withoutView } from '../../types/Camera';
import { isCamera, type SearchItem } from '../../types/SearchItem';
import { type CloudAccount, createCloudArchiveSearch } from './createCloudArchiveSearch';
import { createNvrSearch, type Input } from './createNvrSearch';
import { SearchError, SearchRefusal } from './SearchError';

const logger = Logger.getLogger('Search');

/** Milliseconds that the recorder's findings wait for those of a slow cloud archive, with gaps and without. */
const CLOUD_PATIENCE = { gaps: 10_000, whole: 2000 };

/** Milliseconds for which the cloud's answer waits for that of the recorder. */
const RECORDER_PATIENCE = 5000;

/** Milliseconds until a recorder is asked once more for what it is still writing. Less of that isn't worth going on. */
const WRITING_PERIOD = 3000;

/** What is searched, by who is asked for it. */
export type Sources = {
  recorder: readonly Input[];
  cloud: readonly ArchiveCamera[];
  /** Missing where the cloud can't be searched. */
  account: CloudAccount | undefined;
};

/** A camera, then its copies. */
export function splitItems(items: readonly SearchItem[]): Pick<Sources, 'recorder' | 'cloud'> {
  const sourcesOf = (item: SearchItem): (Input | ArchiveCamera | undefined)[] =>
    isCamera(item) ? [item.source, ...item.children.flatMap(sourcesOf)] : [item.source];
  const sources = items.flatMap(sourcesOf).filter((source) => source !== undefined);
  return {
    recorder: sources.filter(
      (source) => source instanceof KZWEB2.Camera || source instanceof KZWEB2.AudioDevice,
    ),
    cloud: sources.filter((source) => source instanceof ArchiveCamera),
  };
}

/** Tries something again for a while when it fails. */
export type Persist = <Found>(look: (signal: AbortSignal) => Promise<Found>) => Promise<Found>;

/** What the recorder has opened for a search. */
export type Recorded = Awaited<ReturnType<typeof createNvrSearch>>;

/**
 * Asks the recorder and the cloud archive side by side. What one of them has is there while the other is silent, and only
 * where nobody answers the search fails. A recorder that denies the right to search ends it.
 *
 * @returns `late` is the recorder's answer where this went on without it. It may fail.
 */
export async function findRecordings(
  request: SearchRequest,
  sources: Sources,
  persist: Persist,
  signal: AbortSignal,
): Promise<{ result: SearchResult; late?: Promise<Recorded> }> {
  const { start, end, quality, isContinousSearch, isSuccessor, prefersRecorder } = request;
  const isAlone = sources.recorder.length === 0;
  const asking = endingWith(signal);
  const askCloud = once(() =>
    isAlone
      ? persist((signal) => searchCloud(sources, start, end, signal))
      : searchCloud(sources, start, end, asking.signal),
  );
  const recorder = searchRecorder(request, sources.recorder, persist, signal);
  recorder.catch(() => {}); // it is heard below, or by who waits for it
  if (!prefersRecorder) askCloud().catch(() => {}); // it is heard below
  const isAwaited = request.follows !== undefined || sources.cloud.length === 0 || !sources.account;
  const recorded = await (isAwaited ? recorder : awaitRecorder(recorder, askCloud));

  const span = findSettled(request, getNow(request.items), findLastEnd(recorded?.metadata));
  const extent = findExtent(recorded?.metadata, span);
  const isCloudNeeded = !prefersRecorder || extent === 'nothing' || !sources.account;
  const patience = CLOUD_PATIENCE[extent === 'whole' ? 'whole' : 'gaps'];
  const timer = isAlone ? undefined : setTimeout(() => asking.abort(), patience);
  const cloudArchive = isCloudNeeded ? await askCloud() : NOT_ASKED;
  clearTimeout(timer);

  const { digitalPtz, ...nvr } = recorded ?? { digitalPtz: new Map(), search: null, metadata: null };
  const items = request.items.map((item) => (isCamera(item) ? withoutView(item) : item));
  const inquiries = [inquire('recorder', span, recorded ? [] : items)];
  if (isCloudNeeded) {
    const { unanswered, refused } = cloudArchive;
    inquiries.push(inquire('cloud', span, unanswered.map(toCamera), refused.map(toCamera)));
  }
  const clips = Object.values(cloudArchive.metadata ?? {}).flatMap((archive) => archive.items);
  const result = {
    items,
    start,
    end,
    quality,
    isContinousSearch,
    isSuccessor,
    archiveTarget: sources.account?.target,
    nvr,
    digitalPtz,
    cloudArchive,
    model: Metadata.fromSourceData(start, end, items, nvr.metadata, cloudArchive.metadata, inquiries),
    nvrHasResults: (nvr.search?.frames ?? 0) > 0,
    cloudHasResults: clips.length > 0,
  };
  return recorded ? { result } : { result, late: recorder };
}

/**
 * Where more is awaited than the recorder has written, it is asked again until there is more, or none can come. That may take
 * a while, so each question has all the attempts that any search has.
 */
async function searchRecorder(
  request: SearchRequest,
  inputs: readonly Input[],
  persist: Persist,
  signal: AbortSignal,
): Promise<Recorded> {
  const { items, start, end, follows } = request;
  const needsViews = isNewSearch(request);
  for (;;) {
    const { asking, recorded } = await persist(async (signal) => {
      const asking = endingWith(signal);
      return { asking, recorded: await createNvrSearch(inputs, start, end, asking.signal, needsViews) };
    });
    const lastEnd = findLastEnd(recorded.metadata);
    const isSettled = findSettled({ start, end }, getNow(items), lastEnd).end >= end;
    if (!follows || inputs.length === 0 || isSettled || lastEnd > follows.getTime() + WRITING_PERIOD)
      return recorded;
    asking.abort(); // ends what it has opened
    await delay(WRITING_PERIOD);
    signal.throwIfAborted();
  }
}

/** Gives nothing where the cloud archive has answered meanwhile, and there is no use in waiting any longer. */
async function awaitRecorder(
  recorder: Promise<Recorded>,
  askCloud: () => ReturnType<typeof searchCloud>,
): Promise<Recorded | undefined> {
  const isSilent = (reason: unknown) => {
    if (reason instanceof SearchRefusal) throw reason;
    return true;
  };
  const isLate = await Promise.race([
    recorder.then(() => false, isSilent),
    delay(RECORDER_PATIENCE).then(() => true),
  ]);
  if (!isLate) return recorder;
  const substitute = askCloud().then(({ metadata }) => {
    if (!metadata) throw new SearchError(); // it has no copy, or is silent itself
    return undefined;
  });
  return Promise.any([recorder, substitute]).catch(() => recorder);
}

/** What a recorder tells that has answered later than the cloud archive. */
export const readTimeline = (
  { items, start, end }: Pick<SearchResult, 'items' | 'start' | 'end'>,
  timeline: KZWEB2.Metadata,
): Metadata =>
  Metadata.fromSourceData(start, end, items, timeline, null, [
    inquire('recorder', findSettled({ start, end }, getNow(items), findLastEnd(timeline))),
  ]);

/** All that is searched lies on one recorder. */
const getNow = ([first]: readonly SearchItem[]): Date => ClockStore.getNow(first?.serverKey);

type Timeline = KZWEB2.Metadata | null | undefined;

const listInputs = (timeline: Timeline) => [...(timeline?.cameras ?? []), ...(timeline?.audioInputs ?? [])];

/** Where the last recording ends, in milliseconds since 1970. */
const findLastEnd = (timeline: Timeline): number =>
  listInputs(timeline)
    .flatMap(({ metadata }) => metadata)
    .reduce((latest, { end }) => Math.max(latest, end?.getTime() ?? 0), 0);

/** How much of a span the recorder has: nothing at all, all of it for each input, or something between. */
function findExtent(timeline: Timeline, { start, end }: Spanning): 'nothing' | 'gaps' | 'whole' {
  const latest = new Date(end.getTime() - SPREAD);
  const inputs = listInputs(timeline).map(({ metadata }) =>
    joinSpans(metadata.flatMap(({ start, end }) => (start && end ? { start, end } : []))),
  );
  if (inputs.every((spans) => spans.length === 0)) return 'nothing';
  const isWhole = inputs.every((spans) => spans.some((one) => one.start <= start && one.end >= latest));
  return isWhole ? 'whole' : 'gaps';
}

const NOT_ASKED = {
  success: true,
  unanswered: [],
  refused: [],
  metadata: null,
  macToIdMap: null,
  target: null,
} as const;

/** Where the recorder is searched as well, a cloud that fails hides nothing of what that has. */
async function searchCloud(
  { recorder, cloud, account }: Sources,
  start: Date,
  end: Date,
  signal: AbortSignal,
): Promise<SearchResult['cloudArchive']> {
  const isAlone = recorder.length === 0;
  if (!account) {
    if (isAlone && cloud.length > 0) throw new SearchRefusal(KZ._('The cloud archive cannot be searched.'));
    return NOT_ASKED; // copies that nobody can be asked for are none
  }
  try {
    const found = await createCloudArchiveSearch(account, cloud, start, end, signal);
    const isRefused = !found.success && !found.metadata && found.unanswered.length === 0;
    if (isAlone && isRefused) {
      account.refusal = new SearchRefusal(KZ._('The cloud archive cannot be searched.'));
      throw account.refusal;
    }
    return { ...found, target: found.metadata && account.target };
  } catch (reason) {
    logger.error('cloud archive', String(reason));
    if (account.refusal) {
      if (!isAlone) return { ...NOT_ASKED, success: false, refused: cloud }; // nobody is waited for who won't answer
      throw account.refusal;
    }
    // One that is only slow has yet to fail.
    if (!isAlone) return { ...NOT_ASKED, success: signal.aborted, unanswered: cloud };
    throw new SearchError(KZ._('The cloud archive does not answer.'));
  }
}
