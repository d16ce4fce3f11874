import { type LinkState, Repetition } from '@brinmoor/chain';
import SearchActions, { type SearchResult } from '../../actions/SearchActions';
import { inquire } from '../../libs/search/Coverage';
import { Metadata } from '../../libs/search/Metadata';
import { toCamera } from '../../types/Camera';
import { type CloudAccount, createCloudArchiveSearch } from './createCloudArchiveSearch';

/**
 * Asks a cloud archive that was slow or has failed again, until it has answered for every copy, or refuses to. What it has joins the search.
 *
 * @param signal ends it with the search
 */
export function completeFromCloud(
  { items, start, end, cloudArchive, model }: SearchResult,
  account: CloudAccount,
  signal: AbortSignal,
): void {
  const { span } = model.coverage;
  let { unanswered, refused } = cloudArchive;
  let state: LinkState = 'failed';
  const ask = async () => {
    state = 'asking';
    repetition.follow();
    const found = await createCloudArchiveSearch(account, unanswered, start, end, signal).catch(
      () => undefined,
    );
    if (signal.aborted) return;
    if (found || account.refusal) {
      // An answer counts for all copies that it doesn't name.
      refused = [...refused, ...(found?.refused ?? unanswered)];
      unanswered = found?.unanswered ?? [];
      const inquiries = [inquire('cloud', span, unanswered.map(toCamera), refused.map(toCamera))];
      SearchActions.archiveRetrieved(
        Metadata.fromSourceData(start, end, items, null, found?.metadata, inquiries),
      );
    }
    state = unanswered.length > 0 ? 'failed' : 'known';
    repetition.follow();
  };
  const repetition = new Repetition({ owner: items[0]?.serverKey ?? '', getState: () => state, ask });
  signal.addEventListener('abort', () => repetition.stop());
  repetition.follow();
}
