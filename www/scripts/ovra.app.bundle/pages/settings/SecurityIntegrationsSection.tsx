/** The devices that have log-ins of their own. None is connected yet. */
export const SecurityIntegrationsSection = () => null;
