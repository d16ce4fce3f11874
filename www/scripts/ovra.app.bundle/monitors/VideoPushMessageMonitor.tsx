/** Will show what others send to this device. It holds its place in the root until then. */
export const VideoPushMessageMonitor = () => null;
