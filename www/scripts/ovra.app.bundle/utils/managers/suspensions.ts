import PanelActions from '../../actions/PanelActions';
import TourActions from '../../actions/TourActions';
import { Suspension } from '../../libs/Suspension';

type SuspensionReason = 'paused' | 'refreshing' | 'idle';

// Both dispatch at once, so that what they read is never out of date: don't call them from within a dispatch.

/** The video of every panel group. Each goes on at the speed that was asked for last, be it 0. */
export const playbackSuspension = new Suspension<SuspensionReason>(() => {
  PanelActions.holdPlayback(true);
  return () => PanelActions.holdPlayback(false);
});

/** The tours of every panel group. One that the user has paused stays paused. */
export const tourSuspension = new Suspension<SuspensionReason | 'menu' | 'editing'>(() => {
  TourActions.holdTours(true);
  return () => TourActions.holdTours(false);
});

/** Whether the connections are about to be refreshed, or being refreshed. */
export const isReconnecting = (): boolean =>
  playbackSuspension.isSuspended('paused') || playbackSuspension.isSuspended('refreshing');
