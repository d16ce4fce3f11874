import { joinSpans, type Spanning } from '@brinmoor/recordings';
import { endingWith } from '@brinmoor/renderer/endingWith';
import * as KZWEB2 from '../../../api-v2';
import type { SearchRequest, SearchResult } from '../../actions/SearchActions';
import { Logger } from '../../libs/Logger';
import { inquire, untilNow } from '../../libs/search/Coverage';
import { Metadata } from '../../libs/search/Metadata';
import { ArchiveCamera } from '../../types/ArchiveCamera';
import { withoutView } from '../../types/Camera';
import { isCamera, type SearchItem } from '../../types/SearchItem';
import { type CloudAccount, createCloudArchiveSearch } from './createCloudArchiveSearch';
import { createNvrSearch, type Input } from './createNvrSearch';
import { SearchError, SearchRefusal } from './SearchError';

const logger = Logger.getLogger('Search');

/** Milliseconds that the recorder's findings wait for those of a slow cloud archive, with gaps and without. */
const CLOUD_PATIENCE = { gaps: 10_000, whole: 2000 };

/** Milliseconds at the end of a span that a recorder may still be writing. */
const WRITING_TIME = 10_000;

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

/** Asks the recorder and the cloud archive side by side. Fails with the recorder, or with a cloud that is asked alone. */
export async function findRecordings(
  request: SearchRequest,
  sources: Sources,
  signal: AbortSignal,
): Promise<SearchResult> {
  const { start, end, quality, isContinousSearch, isSuccessor, prefersRecorder } = request;
  const span = untilNow(request);
  const asking = endingWith(signal);
  const askCloud = () => searchCloud(sources, start, end, asking.signal);
  const beside = prefersRecorder ? undefined : askCloud();
  const { digitalPtz, ...nvr } = await createNvrSearch(
    sources.recorder,
    start,
    end,
    signal,
    !isContinousSearch && !isSuccessor,
  );
  const isAlone = sources.recorder.length === 0;
  const extent = findExtent(nvr.metadata, span);
  const patience = CLOUD_PATIENCE[extent === 'whole' ? 'whole' : 'gaps'];
  const timer = isAlone ? undefined : setTimeout(() => asking.abort(), patience);
  const isCloudNeeded = !prefersRecorder || extent === 'nothing' || !sources.account;
  const cloudArchive = isCloudNeeded ? await (beside ?? askCloud()) : NOT_ASKED;
  clearTimeout(timer);
  const inquiries = [inquire('recorder', span)];
  if (isCloudNeeded) inquiries.push(inquire('cloud', span, cloudArchive.unanswered));
  const items = request.items.map((item) => (isCamera(item) ? withoutView(item) : item));
  const clips = Object.values(cloudArchive.metadata ?? {}).flatMap((archive) => archive.items);
  return {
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
}

/** How much of a span the recorder has: nothing at all, all of it for each input, or something between. */
function findExtent(
  recorded: KZWEB2.Metadata | null,
  { start, end }: Spanning,
): 'nothing' | 'gaps' | 'whole' {
  const latest = new Date(end.getTime() - WRITING_TIME);
  const inputs = [...(recorded?.cameras ?? []), ...(recorded?.audioInputs ?? [])].map(({ metadata }) =>
    joinSpans(metadata.flatMap(({ start, end }) => (start && end ? { start, end } : []))),
  );
  if (inputs.every((spans) => spans.length === 0)) return 'nothing';
  const isWhole = inputs.every((spans) => spans.some((one) => one.start <= start && one.end >= latest));
  return isWhole ? 'whole' : 'gaps';
}

const NOT_ASKED = { success: true, unanswered: [], metadata: null, macToIdMap: null, target: null } as const;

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
    return { ...found, target: found.metadata && account.target };
  } catch (reason) {
    logger.error('cloud archive', String(reason));
    if (account.refusal) {
      if (!isAlone) return { ...NOT_ASKED, success: false }; // nobody is waited for who won't answer
      throw new SearchRefusal(KZ._('The cloud archive refuses the log-in.'));
    }
    // One that is only slow has yet to fail.
    if (!isAlone) return { ...NOT_ASKED, success: signal.aborted, unanswered: cloud };
    throw new SearchError(KZ._('The cloud archive does not answer.'));
  }
}
