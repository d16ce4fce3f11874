/** Not built yet. */
export const Snackbar = () => null;
