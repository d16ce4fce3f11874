/** Where the licence texts of the libraries lie that this package uses, from the web root. It uses none. */
export const LicensesManifest: Readonly<Record<string, string>> = {};
