/*
 * Shows one alert for what has gone wrong with the current search. An error message from the store
 * comes first, and a fault in retrieving frames is described only when there is none. Such a fault
 * also stops playback.
 */
import { useEffect } from 'react';
import * as KZWEB2 from '../../../api-v2';
import PanelActions from '../../actions/PanelActions';
import SearchActions from '../../actions/SearchActions';
import { AlertDialog } from '../../common/components/AlertDialog';
import { RequestStatusTypes } from '../../libs/RequestStatusTypes';
import { formatString } from '../../libs/UiUtils';
import { useStores } from '../../libs/useStores';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import SearchStore from '../../stores/SearchStore';
import { leaveSearch } from '../../utils/search/leaveSearch';

/** Says why a search has failed, or why only its beginning can be played. */
export function SearchFaultDialog() {
  const { error, isOver, fault } = useStores(() => ({
    error: SearchStore.getErrorMessage(),
    isOver: SearchStore.getSearchRequestState() === RequestStatusTypes.failed,
    fault: SearchStore.getRetrievalFault(),
  }));
  // The effect depends on the fault itself, so playback stops once for each fault, and a later
  // redraw with the same fault leaves the speed alone.
  useEffect(() => {
    if (fault) PanelActions.setPlaybackSpeed(PanelGroupTypes.search, 0);
  }, [fault]);

  const { clearErrorMessage } = SearchActions;
  // After a failed request there is no search to go back to, so dismissing leaves it. Otherwise
  // only the message goes and the search stays.
  if (error) return <AlertDialog onDismiss={isOver ? leaveSearch : clearErrorMessage}>{error}</AlertDialog>;
  if (!fault) return null;
  return <AlertDialog onDismiss={clearErrorMessage}>{describe(fault)}</AlertDialog>;
}

function describe({ status, frames, totalFrames }: KZWEB2.SearchStatus): string {
  // Rounded down so as not to promise too much: 299 of 400 frames give 74. Without a total it is
  // 0, not NaN.
  const percentage = totalFrames > 0 ? Math.floor((frames / totalFrames) * 100) : 0;
  const text =
    status === KZWEB2.SearchStatusType.errorSpace
      ? KZ._(
          'There is not enough free space on the web service to retrieve all of the frames for this search.  The first {0}% of the search can be played back.\n\nTo resolve this issue, please try a smaller search range or contact your system administrator to free up more space.',
        )
      : KZ._(
          'An error has occurred with the search while retrieving frames.  The first {0}% of the search can be played back.\n\nTo resolve this issue, please try a smaller search range.',
        );
  return formatString(text, [percentage]);
}
