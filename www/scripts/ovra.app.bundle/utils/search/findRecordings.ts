import { endingWith } from '@brinmoor/renderer/endingWith';
import * as KZWEB2 from '../../../api-v2';
import type { SearchRequest, SearchResult } from '../../actions/SearchActions';
import { Logger } from '../../libs/Logger';
import { inquire } from '../../libs/search/Coverage';
import { Metadata } from '../../libs/search/Metadata';
import { ArchiveCamera } from '../../types/ArchiveCamera';
import { withoutView } from '../../types/Camera';
import { isCamera, type SearchItem } from '../../types/SearchItem';
import { type CloudAccount, createCloudArchiveSearch } from './createCloudArchiveSearch';
import { createNvrSearch, type Input } from './createNvrSearch';
import { SearchError } from './SearchError';

const logger = Logger.getLogger('Search');

/** Milliseconds that the recorder's findings wait for those of a slow cloud archive. */
const CLOUD_PATIENCE = 10_000;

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
  const { start, end, gmtOffset, quality, isContinousSearch, prefersRecorder } = request;
  const asking = endingWith(signal);
  const askCloud = () => searchCloud(sources, start, end, asking.signal);
  const beside = prefersRecorder ? undefined : askCloud();
  const inquiries = [inquire('recorder', request)];
  const { digitalPtz, ...nvr } = await createNvrSearch(
    sources.recorder,
    start,
    end,
    signal,
    !isContinousSearch,
  );
  const isAlone = sources.recorder.length === 0;
  const timer = isAlone ? undefined : setTimeout(() => asking.abort(), CLOUD_PATIENCE);
  const isCloudNeeded = !prefersRecorder || !hasRecordings(nvr.metadata);
  const cloudArchive = isCloudNeeded ? await (beside ?? askCloud()) : NOT_ASKED;
  if (isCloudNeeded) inquiries.push(inquire('cloud', request, cloudArchive.unanswered));
  clearTimeout(timer);
  const items = request.items.map((item) => (isCamera(item) ? withoutView(item) : item));
  const clips = Object.values(cloudArchive.metadata ?? {}).flatMap((archive) => archive.items);
  return {
    items,
    start,
    end,
    gmtOffset,
    quality,
    isContinousSearch,
    archiveTarget: sources.account?.target,
    nvr,
    digitalPtz,
    cloudArchive,
    model: Metadata.fromSourceData(start, end, items, nvr.metadata, cloudArchive.metadata, inquiries),
    nvrHasResults: (nvr.search?.frames ?? 0) > 0,
    cloudHasResults: clips.length > 0,
  };
}

const hasRecordings = (recorded: KZWEB2.Metadata | null): boolean =>
  [...(recorded?.cameras ?? []), ...(recorded?.audioInputs ?? [])].some(
    ({ metadata }) => metadata.length > 0,
  );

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
    if (isAlone && cloud.length > 0) throw new SearchError(KZ._('The cloud archive cannot be searched.'));
    return NOT_ASKED; // copies that nobody can be asked for are none
  }
  try {
    const found = await createCloudArchiveSearch(account, cloud, start, end, signal);
    return { ...found, target: found.metadata && account.target };
  } catch (reason) {
    logger.error('cloud archive', String(reason));
    if (!isAlone) return { ...NOT_ASKED, success: false, unanswered: cloud };
    throw new SearchError(
      account.refusal
        ? KZ._('The cloud archive refuses the log-in.')
        : KZ._('The cloud archive does not answer.'),
    );
  }
}
