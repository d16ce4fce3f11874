/** Not built yet. */
export const Initializer = () => null;
