import { useEffect } from 'react';
import SearchActions from '../../../actions/SearchActions';
import { RequestStatusTypes } from '../../../libs/RequestStatusTypes';
import { useStores } from '../../../libs/useStores';
import SearchStore from '../../../stores/SearchStore';
import { goToTime } from '../../../utils/search/goToTime';

/** Starts playback as soon as there is something to play. */
export function MetadataMonitor() {
  const isPending = useStores(
    [SearchStore],
    () =>
      SearchStore.getMetadata() !== null &&
      SearchStore.getSearchRequestState() === RequestStatusTypes.pending,
  );
  useEffect(() => {
    const time = SearchStore.getTime();
    const metadata = SearchStore.getMetadata();
    if (!isPending || !time || !metadata) return;
    const next = metadata.hasEventForTime(time) ? time : metadata.earliestEventAfter(time)?.start;
    if (!next) return;
    goToTime(next, 1);
    SearchActions.setSearchRequestState(RequestStatusTypes.succeeded);
    SearchActions.setMetadataDisplay(true);
  }, [isPending]);
  return null;
}
