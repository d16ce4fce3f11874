/** Not built yet. */
export const ApplyDefaultsDialog = () => null;
