/** Not built yet. */
export const NewAppDialog = () => null;
