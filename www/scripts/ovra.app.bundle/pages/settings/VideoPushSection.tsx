/** Whether others may send video to this device, and under which name. It can't receive any yet. */
export const VideoPushSection = () => null;
