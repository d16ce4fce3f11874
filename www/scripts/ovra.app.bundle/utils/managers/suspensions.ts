import PanelActions from '../../actions/PanelActions';
import TourActions from '../../actions/TourActions';
import { Suspension } from '../../libs/Suspension';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import TourStore from '../../stores/TourStore';

type SuspensionReason = 'paused' | 'refreshing' | 'idle';

// Both dispatch at once, so that what they read is never out of date: don't call them from within a dispatch.

/** The video of every panel group. Each goes on at the speed that was asked for last, be it 0. */
export const playbackSuspension = new Suspension<SuspensionReason>(() => {
  PanelActions.holdPlayback(true);
  return () => PanelActions.holdPlayback(false);
});

/** The tour of the live page. One that the user has paused stays paused. */
export const tourSuspension = new Suspension<SuspensionReason>(() => {
  const { live } = PanelGroupTypes;
  const wasPlaying = TourStore.isTourPlaying(live);
  if (wasPlaying) TourActions.pauseTour(live);
  return () => {
    if (wasPlaying) TourActions.resumeTour(live);
  };
});
