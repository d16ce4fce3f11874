/** Not built yet. */
export const IdleTimeout = () => null;
