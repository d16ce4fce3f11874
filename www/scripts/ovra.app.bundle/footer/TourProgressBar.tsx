import TourActions from '../actions/TourActions';
import { useStores } from '../libs/useStores';
import { PanelGroupTypes } from '../libs/video/PanelGroupTypes';
import PanelStore from '../stores/PanelStore';
import TourStore from '../stores/TourStore';
import { restoreArrangement } from '../utils/restoreOwnView';
import { ProgressBar } from './ProgressBar';

/** What the user has arranged is back, unless they look closely at a camera of the tour. */
function endTour(id: string): void {
  const isPassing =
    id === PanelGroupTypes.live && !PanelStore.isLiveAside() && !PanelStore.getFocusCamera(id);
  if (isPassing) restoreArrangement();
  else TourActions.removeTour(id);
}

/**
 * Shows how far the current view of a group's tour is, and lets the user pause the tour and end it. While it is paused, the
 * bar is large, and they can step through the tour.
 */
export function TourProgressBar({ id }: { id: string }) {
  const { view, isPaused, dwell, isPlaying, hasBegun } = useStores(() => ({
    view: TourStore.getActiveTourItem(id)?.view,
    isPaused: TourStore.isActiveTourPaused(id),
    dwell: TourStore.getActiveTourDwell(id),
    isPlaying: TourStore.getActiveTourPlayState(id),
    // The band grows by itself, so the bar isn't drawn again each second.
    hasBegun: TourStore.getActiveTourProgress(id) > 0,
  }));
  if (view === undefined) return null;

  const toggle = () => {
    TourActions.updateTourProgress({ id, progress: 0 });
    if (isPaused) TourActions.resumeTour(id);
    else TourActions.pauseTour(id);
  };
  return (
    <ProgressBar
      isExpanded={isPaused}
      // Steps of less than a second have no bar, but without one nobody could let a paused tour go on.
      max={Math.max(dwell, isPaused ? 1 : 0)}
      playState={isPlaying}
      progress={hasBegun ? 1 : 0}
      text={view.split('\n').at(-1)}
      onTap={toggle}
      onPreviousTap={() => TourActions.previousView(id)}
      onNextTap={() => TourActions.nextView(id)}
      onCloseTap={() => endTour(id)}
    />
  );
}
