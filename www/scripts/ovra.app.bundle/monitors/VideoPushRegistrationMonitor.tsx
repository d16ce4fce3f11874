/** Will make this device known as a display that others can send video to. It holds its place in the root until then. */
export const VideoPushRegistrationMonitor = () => null;
