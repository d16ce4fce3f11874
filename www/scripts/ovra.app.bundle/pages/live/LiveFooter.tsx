/** What stands below the live panels, while there is something. */
export const LiveFooter = (_: { id: string }) => null;
