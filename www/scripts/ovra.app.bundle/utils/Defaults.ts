/** Not built yet. */
export const applyDefaults = (): Promise<void> => Promise.resolve();
