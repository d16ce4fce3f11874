/**
 * Where the licence texts of the libraries lie that this package uses, from the web root: it uses none. The build reads
 * this too, and no start of the application needs it: so it stands apart from the package's index.
 */
export const LicensesManifest: Readonly<Record<string, string>> = {};
