/** Not built yet. */
export const InactivityCountdownDialog = () => null;
