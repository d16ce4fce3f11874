/** Not built yet. */
export const Restore = () => null;
