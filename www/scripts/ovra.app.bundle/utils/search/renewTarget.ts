/*
 * Checks whether the search settings of a cloud archive have changed. It has the recorder's list
 * of targets renewed where that can be asked, then compares what the store holds with the target
 * that was passed in.
 */
import { isEqual } from 'es-toolkit';
import ArchiveActions from '../../actions/ArchiveActions';
import ArchiveStore from '../../stores/ArchiveStore';
import { getListState } from '../../stores/aggregators/lists';
import ServerStore from '../../stores/ServerStore';
import { type ArchiveTarget, isSearchable } from '../../types/ArchiveTarget';
import { isAskable } from '../isAskable';
import { renewList } from '../renewList';

const { fetchArchiveTargets } = ArchiveActions;

/** Asks a recorder how its cloud archive is to be searched now. Gives nothing where that hasn't changed, or can't be known. */
export async function renewTarget(
  { serverKey, id, config }: ArchiveTarget,
  signal: AbortSignal,
): Promise<ArchiveTarget | undefined> {
  const server = ServerStore.getServerByKey(serverKey);
  if (server && isAskable(server) && getListState(server, fetchArchiveTargets) === 'known') {
    await new Promise<void>((resolve) => {
      // An abort ends the wait like an answer does, so the signal has to be checked afterwards:
      // there it throws.
      signal.addEventListener('abort', () => resolve());
      renewList(server, fetchArchiveTargets, () => resolve());
    });
    signal.throwIfAborted();
  }
  // Read after the wait, since the store may hold another target by then.
  const target = ArchiveStore.getTargetForArchiveCamera({ serverKey, targetId: id });
  return target && isSearchable(target) && !isEqual(target.config, config) ? target : undefined;
}
