/** Not built yet. */
export const ServerKeepAlive = () => null;
