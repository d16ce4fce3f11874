/** Will run the active event-monitoring profile on the live panels. It holds its place in the root until then. */
export const EventMonitorEventsMonitor = () => null;
