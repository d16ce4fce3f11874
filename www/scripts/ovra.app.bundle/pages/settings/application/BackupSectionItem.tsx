/** Hands the whole configuration to the user as a file. */
export const BackupSectionItem = () => null;
