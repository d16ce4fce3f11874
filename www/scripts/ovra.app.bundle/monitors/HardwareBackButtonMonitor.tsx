/** Not built yet. */
export const HardwareBackButtonMonitor = () => null;
