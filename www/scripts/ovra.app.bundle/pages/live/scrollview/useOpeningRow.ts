import { useState } from 'react';
import ServerActions from '../../../actions/ServerActions';
import { getSelection } from '../../../common/list/listState';
import { recall } from '../../../common/list/rows/listMemory';
import { useStores } from '../../../libs/useStores';
import { getFetchProgress } from '../../../stores/aggregators/fetchProgress';
import { scrollViewPlace } from '../../../utils/storage/scrollViewPlace';
import type { ScrollViewRow } from './scrollViewRows';

/**
 * Finds the row at which the user has left the scroll view in an earlier run; the list itself remembers that of this run.
 * Recorders list their cameras one after another, so it may be there only after a while. `end` gives it up.
 */
export function useOpeningRow(id: string, rows: readonly ScrollViewRow[]) {
  const [wanted, setWanted] = useState(() => (recall(id).place ? undefined : scrollViewPlace.read()));
  const isLoading = useStores(
    () => getFetchProgress(ServerActions.fetchCameras, getSelection(id)).state === 'loading',
  );
  const row =
    wanted === undefined
      ? -1
      : rows.findIndex(({ source }) => source.some(({ camera }) => camera.key === wanted));
  // At the top already, or not there at all: later cameras may change that, but nobody waits for them for ever.
  if (wanted !== undefined && row <= 0 && !isLoading) setWanted(undefined);
  return { isWaiting: wanted !== undefined, row: row > 0 ? row : undefined, end: () => setWanted(undefined) };
}
