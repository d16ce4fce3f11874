/** Where the licence texts of the libraries lie that this package uses, from the web root. */
export const LicensesManifest: Readonly<Record<string, string>> = { idb: 'licenses/idb-LICENSE.txt' };
