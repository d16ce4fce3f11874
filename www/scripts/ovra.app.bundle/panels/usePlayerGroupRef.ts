import type { LegacySearchPlayerGroupHandle, PlayerGroupHandle } from '@brinmoor/renderer';
import { useCallback } from 'react';
import PanelActions from '../actions/PanelActions';
import SearchActions from '../actions/SearchActions';
import SearchStore from '../stores/SearchStore';

/** Gives the panel store what steers a player group, for as long as the group is there. */
export function usePlayerGroupRef(id: string) {
  return useCallback(
    (handle: PlayerGroupHandle | LegacySearchPlayerGroupHandle | null) => {
      if (!handle) return;
      const ref = 'seekToTime' in handle ? handle : { ...handle, isLegacy: true, seekToTime: seekAnew };
      PanelActions.setPlayerGroupRef.defer(id, ref);
      return () => PanelActions.setPlayerGroupRef.defer(id, null);
    },
    [id],
  );
}

/** An older web service gets a new search, from the time that is sought to the end of what is shown. */
function seekAnew(time: Date): void {
  const end = SearchStore.getDisplayEnd();
  if (end) SearchActions.seekLegacySearch.defer({ time, end, items: SearchStore.getItems() });
}
