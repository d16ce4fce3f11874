/** Not built yet. */
export const ConnectionStateMonitor = () => null;
