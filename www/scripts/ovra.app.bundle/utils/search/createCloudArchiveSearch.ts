import type { SearchResult } from '../../actions/SearchActions';
import type { ArchiveMetadata } from '../../libs/search/ArchiveMetadata';
import { CloudArchiveError, CloudArchiveUtils } from '../../libs/search/CloudArchiveUtils';
import type { ArchiveCamera } from '../../types/ArchiveCamera';
import type { ArchiveTarget } from '../../types/ArchiveTarget';
import { renewTarget } from './renewTarget';
import { SearchRefusal } from './SearchError';

/** A target, and why it won't answer: then nothing more is asked of it within the same search. */
export type CloudAccount = { target: ArchiveTarget; refusal?: SearchRefusal };

type Findings = Omit<SearchResult['cloudArchive'], 'target'>;

/**
 * Looks for the clips of cameras that a cloud archive has copies of. Those that it doesn't list are left out. Where it fails
 * for all, this rejects.
 */
export async function createCloudArchiveSearch(
  account: CloudAccount,
  sources: readonly ArchiveCamera[],
  start: Date,
  end: Date,
  signal: AbortSignal,
): Promise<Findings> {
  if (sources.length === 0)
    return { success: true, unanswered: [], refused: [], metadata: null, macToIdMap: null };
  await logIn(account, signal);
  const { target } = account;
  const { cameras, isWhole } = await CloudArchiveUtils.getCameras(target.config.search.address, signal).catch(
    noteRefusal(account, KZ._('The cloud archive cannot be searched.')),
  );
  const macToIdMap = new Map(cameras.map(({ mac_address, id }) => [mac_address, id]));

  const asked = sources.flatMap((source) => {
    const archiveId = macToIdMap.get(source.id);
    return archiveId === undefined
      ? []
      : createSingleCloudArchiveSearch(target, source, archiveId, start, end, signal);
  });
  const answers = await Promise.all(asked);
  const metadata = Object.fromEntries(
    answers.flatMap((answer) => (answer.metadata ? [[answer.id, answer.metadata]] : [])),
  );
  const hasFound = Object.keys(metadata).length > 0;
  const refusedIds = answers.filter(({ isRefused }) => isRefused).map(({ id }) => id);
  if (!hasFound && answers.length > refusedIds.length) throw new CloudArchiveError();
  const unanswered = sources.filter(({ id }) =>
    macToIdMap.has(id) ? !metadata[id] && !refusedIds.includes(id) : !isWhole,
  );
  const refused = sources.filter(({ id }) => refusedIds.includes(id));
  // One that is only slow has yet to fail.
  const success = refused.length === 0 && (unanswered.length === 0 || signal.aborted);
  return { success, unanswered, refused, metadata: hasFound ? metadata : null, macToIdMap };
}

/** Its log-in may end before the search, and its clips then fail. One that is refused may have been changed on the recorder. */
export async function logIn(account: CloudAccount, signal: AbortSignal): Promise<void> {
  if (account.refusal) throw account.refusal;
  const attempt = () => {
    const { address, username, password } = account.target.config.search;
    return CloudArchiveUtils.login(address, username, password, signal);
  };
  await attempt()
    .catch(async (error) => {
      const renewed = isRefusal(error) && (await renewTarget(account.target, signal));
      if (!renewed) throw error;
      account.target = renewed;
      await attempt();
    })
    .catch(noteRefusal(account, KZ._('The cloud archive refuses the log-in.')));
}

const isRefusal = (error: unknown) => error instanceof CloudArchiveError && error.isRefusal;

/** Who is refused once will be refused the next time, too. */
const noteRefusal =
  (account: CloudAccount, reason: string) =>
  (error: unknown): never => {
    if (isRefusal(error)) account.refusal = new SearchRefusal(reason);
    throw error;
  };

/** Gives no metadata where the cloud doesn't answer, or refuses to tell of this camera. */
async function createSingleCloudArchiveSearch(
  { config }: ArchiveTarget,
  { id }: ArchiveCamera,
  archiveId: string,
  start: Date,
  end: Date,
  signal: AbortSignal,
): Promise<{ id: string; metadata: ArchiveMetadata | null; isRefused: boolean }> {
  try {
    const { address } = config.search;
    const metadata = await CloudArchiveUtils.getMetadata(address, archiveId, start, end, signal);
    return { id, metadata, isRefused: false };
  } catch (error) {
    return { id, metadata: null, isRefused: isRefusal(error) };
  }
}
