/** Not built yet. */
export const SleepMonitor = () => null;
