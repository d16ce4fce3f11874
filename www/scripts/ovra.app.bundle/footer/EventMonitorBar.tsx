/** Steers event monitoring, while that decides what a group shows. Nothing is shown yet. */
export const EventMonitorBar = (_: { id: string }) => null;
