import TourActions from '../../actions/TourActions';
import { Suspension } from '../../libs/Suspension';

/**
 * The tours of every panel group. One that the user has paused stays paused. It dispatches at once, so that what it reads is
 * never out of date: don't call it from within a dispatch.
 */
export const tourSuspension = new Suspension<'paused' | 'idle' | 'choice'>(() => {
  TourActions.holdTours(true);
  return () => TourActions.holdTours(false);
});
