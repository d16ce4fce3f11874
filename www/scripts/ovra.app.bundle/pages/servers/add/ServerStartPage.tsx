/** Not built yet. */
export const ServerStartPage = () => null;
