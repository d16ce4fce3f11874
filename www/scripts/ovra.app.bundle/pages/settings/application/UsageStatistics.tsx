/** Whether usage statistics may be sent. */
export const UsageStatistics = () => null;
