import { formatString } from '@brinmoor/localization/formatString';
import { SearchStatusType } from '../../../api-v2/head/states';
import type { Search } from '../../../api-v2/video/Search';
import type { SearchStatus } from '../../../api-v2/video/searchRecords';
import { _ } from '../../core/texts';
import { showAlert } from '../../kit/modal/showAlert';

/** Milliseconds between two questions. */
const PERIOD = 2000;

/**
 * Asks how far the web service has come with fetching the frames of a search from its recorder, until it says that no more will
 * come, and tells the user when some can't be had. A question that fails says nothing of the frames.
 */
export function followRetrieval(
  search: Search,
  signal: AbortSignal,
  onAnswer: (isSuccess: boolean, status?: SearchStatus) => void,
): void {
  const over = new AbortController();
  signal.addEventListener('abort', () => over.abort(), { signal: over.signal });
  const ask = () =>
    search.getStatus(({ success }, status) => {
      if (over.signal.aborted) return;
      onAnswer(success, status);
      if (!status || status.status === SearchStatusType.unknown) return;
      over.abort();
      const gaps = describeGaps(status);
      if (gaps) showAlert(gaps);
    });
  const timer = setInterval(ask, PERIOD);
  over.signal.addEventListener('abort', () => clearInterval(timer));
  ask();
}

/** What the user has to know, if anything. */
function describeGaps(status: SearchStatus): string | undefined {
  const { frames, totalFrames } = status;
  const share = totalFrames > 0 ? Math.floor((frames / totalFrames) * 100) : 0;
  const tell = (fault: string, advice: string) => `${formatString(fault, [share])}\n\n${advice}`;
  if (status.status === SearchStatusType.errorSpace) {
    return tell(
      _(
        'There is not enough free space on the web service to retrieve all of the frames for this search.  The first {0}% of the search can be played back.',
      ),
      _(
        'To resolve this issue, please try a smaller search range or contact your system administrator to free up more space.',
      ),
    );
  }
  if (status.status !== SearchStatusType.errorUnknown) return undefined;
  return tell(
    _(
      'An error has occurred with the search while retrieving frames.  The first {0}% of the search can be played back.',
    ),
    _('To resolve this issue, please try a smaller search range.'),
  );
}
