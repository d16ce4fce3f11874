import type { SearchResult } from '../../actions/SearchActions';
import type { ArchiveMetadata } from '../../libs/search/ArchiveMetadata';
import { CloudArchiveError, CloudArchiveUtils } from '../../libs/search/CloudArchiveUtils';
import type { ArchiveCamera } from '../../types/ArchiveCamera';
import type { ArchiveTarget } from '../../types/ArchiveTarget';

/** A target, and whether it has refused the log-in: then no further one is sent within the same search. */
export type CloudAccount = { target: ArchiveTarget; refusal?: CloudArchiveError };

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
  if (sources.length === 0) return { success: true, unanswered: [], metadata: null, macToIdMap: null };
  await logIn(account, signal);
  const { target } = account;
  const { cameras, isWhole } = await CloudArchiveUtils.getCameras(target.config.search.address, signal);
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
  if (!hasFound && answers.length > 0) throw new CloudArchiveError();
  const unanswered = sources.filter(({ id }) => (macToIdMap.has(id) ? !metadata[id] : !isWhole));
  return { success: unanswered.length === 0, unanswered, metadata: hasFound ? metadata : null, macToIdMap };
}

/** Its log-in may end before the search, and its clips then fail. */
export async function logIn(account: CloudAccount, signal: AbortSignal): Promise<void> {
  if (account.refusal) throw account.refusal;
  const { address, username, password } = account.target.config.search;
  try {
    await CloudArchiveUtils.login(address, username, password, signal);
  } catch (error) {
    if (error instanceof CloudArchiveError && error.isRefusal) account.refusal = error;
    throw error;
  }
}

/** Gives no metadata where the cloud doesn't answer. */
const createSingleCloudArchiveSearch = async (
  { config }: ArchiveTarget,
  { id }: ArchiveCamera,
  archiveId: string,
  start: Date,
  end: Date,
  signal: AbortSignal,
): Promise<{ id: string; metadata: ArchiveMetadata | null }> => ({
  id,
  metadata: await CloudArchiveUtils.getMetadata(config.search.address, archiveId, start, end, signal).catch(
    () => null,
  ),
});
