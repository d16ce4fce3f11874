import * as KZWEB2 from '../../../api-v2';
import type { AddressCandidate } from '../../types/AddressCandidate';
import { AddressTypeTimeout } from '../../types/AddressType';
import { Logger } from '../Logger';
import { EagerSelector } from './EagerSelector';
import { LazySelector, type SelectorItem } from './LazySelector';
import { MAX_PARALLEL_ADDRESSES } from './NetworkUtils';
import { probe } from './probe';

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
