/** How much is logged. */
export const LogLevelSectionItem = () => null;
