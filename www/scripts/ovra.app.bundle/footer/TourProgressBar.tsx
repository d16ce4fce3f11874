import TourActions from '../actions/TourActions';
import { useStores } from '../libs/useStores';
import TourStore from '../stores/TourStore';
import { ProgressBar } from './ProgressBar';

/** Shows how far the current view of a group's tour is, and lets the user pause the tour, step through it and end it. */
export function TourProgressBar({ id }: { id: string }) {
  const { view, dwell, isPlaying, hasBegun } = useStores(() => ({
    view: TourStore.getActiveTourItem(id)?.view,
    // Steps of less than a second have no bar, but without one nobody could let a paused tour go on.
    dwell: Math.max(TourStore.getActiveTourDwell(id), TourStore.isActiveTourPaused(id) ? 1 : 0),
    isPlaying: TourStore.getActiveTourPlayState(id),
    // The band grows by itself, so the bar isn't drawn again each second.
    hasBegun: TourStore.getActiveTourProgress(id) > 0,
  }));
  if (view === undefined) return null;

  const setPlaying = (isRunning: boolean) => {
    TourActions.updateTourProgress({ id, progress: 0 });
    if (isRunning) TourActions.resumeTour(id);
    else TourActions.pauseTour(id);
  };
  return (
    <ProgressBar
      max={dwell}
      playState={isPlaying}
      progress={hasBegun ? 1 : 0}
      text={view.split('\n').at(-1)}
      onTap={setPlaying}
      onPreviousTap={() => TourActions.previousView(id)}
      onNextTap={() => TourActions.nextView(id)}
      onCloseTap={() => TourActions.removeTour(id)}
    />
  );
}
