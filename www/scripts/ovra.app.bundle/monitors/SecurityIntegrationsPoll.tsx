/** Will ask for the state of the doors and zones that are shown. It holds its place in the root until then. */
export const SecurityIntegrationsPoll = () => null;
