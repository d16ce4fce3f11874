/** Will follow the video that this device has sent to others. It holds its place in the root until then. */
export const VideoPushStatusMonitor = () => null;
