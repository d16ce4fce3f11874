/** Not built yet. */
export const SendUsageStats = (_props: { startupComplete: boolean }) => null;
