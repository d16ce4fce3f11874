/** Not built yet. */
export const InactivityTimeoutDialog = () => null;
