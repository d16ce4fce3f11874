import { storeDocuments } from '../storeSite';

/** So many campuses have some 5,000 cameras, 2,000 soft triggers and 500 views. `RECORDERS=5` is a short run. */
export const RECORDERS = Number(process.env.RECORDERS ?? 60);

/** The first of them. */
export const CAMPUS = 30;

/** Runs the profile that all campuses share, which has 2,000 links. */
export const storeProfile = storeDocuments({
  eventMonitoring: { activeProfileName: 'Calls', playing: true },
});

/** Milliseconds in which the state of whatever is on the screen comes in. */
export const STATE_PERIOD = 6000;

/** Milliseconds from one letter to the next. */
export const TYPING_PACE = 150;
