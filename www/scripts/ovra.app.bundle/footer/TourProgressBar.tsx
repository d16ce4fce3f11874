/** Shows how far the current view of a group's tour is. Nothing is shown yet. */
export const TourProgressBar = (_: { id: string }) => null;
