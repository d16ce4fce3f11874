/** Not built yet. */
export const ReloadMonitor = () => null;
