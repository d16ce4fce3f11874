/** Will keep the event-monitoring profiles fresh while one is active. It holds its place in the root until then. */
export const EventMonitorProfileMonitor = () => null;
