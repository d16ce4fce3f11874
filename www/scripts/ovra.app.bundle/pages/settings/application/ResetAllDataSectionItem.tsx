/** Forgets everything. */
export const ResetAllDataSectionItem = () => null;
