/** Not built yet. */
export const InAppNotification = () => null;
