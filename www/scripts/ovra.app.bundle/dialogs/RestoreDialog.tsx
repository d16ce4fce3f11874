/** Not built yet. */
export const RestoreDialog = () => null;
