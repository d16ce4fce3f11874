import PanelActions from '../../actions/PanelActions';
import TourActions from '../../actions/TourActions';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import PanelStore from '../../stores/PanelStore';
import TourStore from '../../stores/TourStore';
import { Suspension } from './Suspension';

// Both dispatch at once, so that what they read is never out of date: don't call them from within a dispatch.

/** The video of every panel group. Each group gets back the speed that it had, be it 0. */
export const playbackSuspension = new Suspension(() => {
  const speeds = Object.entries(PanelStore.getPlaybackSpeeds());
  for (const [id] of speeds) PanelActions.setPlaybackSpeed(id, 0);
  return () => {
    for (const [id, speed] of speeds) PanelActions.setPlaybackSpeed(id, speed);
  };
});

/** The tour of the live page. One that the user has paused stays paused. */
export const tourSuspension = new Suspension(() => {
  const { live } = PanelGroupTypes;
  const wasPlaying = TourStore.isTourPlaying(live);
  if (wasPlaying) TourActions.pauseTour(live);
  return () => {
    if (wasPlaying) TourActions.resumeTour(live);
  };
});
