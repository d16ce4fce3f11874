import type { AddressCandidate } from '../../types/AddressCandidate';
import { AddressTypeTimeout } from '../../types/AddressType';
import { Logger } from '../Logger';
import { EagerSelector } from './EagerSelector';
import { LazySelector, type SelectorItem } from './LazySelector';
import { MAX_PARALLEL_ADDRESSES } from './NetworkUtils';
import { readServiceVersion } from './readServiceVersion';

const logger = Logger.getLogger('ServiceActions');

/**
 * The first candidate in the list that answers, after all before it have failed to.
 *
 * @param isRight what else must be true of one that answers
 */
export const selectBestAddress = (
  candidates: readonly AddressCandidate[],
  isRight: (candidate: AddressCandidate) => Promise<boolean> = async () => true,
): Promise<AddressCandidate | null> =>
  new LazySelector(
    MAX_PARALLEL_ADDRESSES,
    candidates.map(toItem),
    async (candidate) => (await answers(candidate)) && isRight(candidate),
  ).select();

/** The candidate that answers first, wherever it stands in the list. */
export const selectLikelyAddress = (
  candidates: readonly AddressCandidate[],
): Promise<AddressCandidate | null> =>
  new EagerSelector(candidates.length, candidates.map(toItem), answers).select();

const toItem = (candidate: AddressCandidate): SelectorItem<AddressCandidate, [AddressCandidate]> => ({
  item: candidate,
  args: [candidate],
});

/**
 * Only a web service counts, which tells its version. In a foreign network a router or a portal may hold the
 * internal address, and would else be the first to answer.
 */
async function answers({ address, type }: AddressCandidate, signal?: AbortSignal): Promise<boolean> {
  const success = (await readServiceVersion(address, AddressTypeTimeout[type], signal)) !== undefined;
  if (signal?.aborted) logger.debug('Request cancelled after successful connection', address);
  else logger.debug('test network address connectivity', address, success ? 'success' : 'error');
  return success;
}
