/** Not built yet. */
export const FullScreenContainer = () => null;
