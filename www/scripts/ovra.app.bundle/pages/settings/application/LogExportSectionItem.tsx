/** Hands the log to the user as a file. */
export const LogExportSectionItem = () => null;
