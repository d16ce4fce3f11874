/** Not built yet. */
export const UsageStatsDialog = () => null;
