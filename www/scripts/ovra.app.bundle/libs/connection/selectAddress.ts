import * as KZWEB2 from '../../../api-v2';
import type { AddressCandidate } from '../../types/AddressCandidate';
import { AddressTypeTimeout } from '../../types/AddressType';
import { Logger } from '../Logger';
import { EagerSelector } from './EagerSelector';
import { LazySelector, type SelectorItem } from './LazySelector';
import { MAX_PARALLEL_ADDRESSES } from './NetworkUtils';
import { probe } from './probe';
import { readServiceVersion } from './readServiceVersion';

const logger = Logger.getLogger('ServiceActions');

/** The first candidate in the list that answers, after all before it have failed to. */
export const selectBestAddress = (
  candidates: readonly AddressCandidate[],
): Promise<AddressCandidate | null> =>
  new LazySelector(MAX_PARALLEL_ADDRESSES, candidates.map(toItem), answers).select();

/** The candidate that answers first, wherever it stands in the list. */
export const selectLikelyAddress = (
  candidates: readonly AddressCandidate[],
): Promise<AddressCandidate | null> =>
  new EagerSelector(candidates.length, candidates.map(toItem), answers).select();

/**
 * The same for a device that may have changed its network: only a web service counts, which tells its version. A
 * router that holds an internal address there would else answer first.
 */
export const selectConfirmedAddress = (
  candidates: readonly AddressCandidate[],
): Promise<AddressCandidate | null> =>
  new EagerSelector<AddressCandidate, [AddressCandidate]>(
    candidates.length,
    candidates.map(toItem),
    tellsVersion,
  ).select();

const tellsVersion = async ({ address, type }: AddressCandidate) =>
  (await readServiceVersion(address, AddressTypeTimeout[type])) !== undefined;

const toItem = (candidate: AddressCandidate): SelectorItem<AddressCandidate, [AddressCandidate]> => ({
  item: candidate,
  args: [candidate],
});

async function answers({ address, type }: AddressCandidate, signal?: AbortSignal): Promise<boolean> {
  const { success, errorText } = await probe(address + KZWEB2.urls.version, AddressTypeTimeout[type], signal);
  if (signal?.aborted) logger.debug('Request cancelled after successful connection', address);
  else logger.debug('test network address connectivity', address, success ? 'success' : 'error', errorText);
  return success;
}
