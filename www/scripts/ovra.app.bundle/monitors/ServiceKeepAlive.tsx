/** Not built yet. */
export const ServiceKeepAlive = () => null;
