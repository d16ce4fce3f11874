import { LicensesManifest as localization } from '@brinmoor/localization/LicensesManifest';
import { LicensesManifest as logger } from '@brinmoor/logger/LicensesManifest';
import { LicensesManifest as renderer } from '@brinmoor/renderer/LicensesManifest';
import { readWebFile } from '../../libs/device/readWebFile';
import { LicenseItem } from '../../libs/LicenseItem';
import { type ListSortType, ListSortTypes } from '../../libs/SortUtils';

/** Reads the list that the build has written, and adds what our own packages name beside it. */
export async function readLicenses(): Promise<readonly LicenseItem[]> {
  const entries: Pick<LicenseItem, 'path' | 'libs'>[] = JSON.parse(await readWebFile('licenses/index.json'));
  const licenses = entries.map(({ path, libs }) => new LicenseItem(path, libs));
  return [renderer, localization, logger].reduce<readonly LicenseItem[]>(
    (list, manifest) => addManifestToLicenses(manifest, list),
    licenses,
  );
}

/** Gives a new list, with an entry more for each library that the given one doesn't name. */
export function addManifestToLicenses(
  manifest: Readonly<Record<string, string>>,
  licenses: readonly LicenseItem[],
): LicenseItem[] {
  const known = new Set(licenses.flatMap(({ libs }) => libs));
  const others = Object.entries(manifest).filter(([name]) => !known.has(name));
  return [...licenses, ...others.map(([name, path]) => new LicenseItem(path, [name]))];
}

/** Sorts the list itself and gives it back. */
export function sortLicenses(
  licenses: LicenseItem[],
  sort: ListSortType = ListSortTypes.normal,
): LicenseItem[] {
  if (sort === ListSortTypes.normal) return licenses;
  const direction = sort === ListSortTypes.reverseAlphabetical ? -1 : 1;
  return licenses.sort((one, other) => direction * compare(sortKeyOf(one), sortKeyOf(other)));
}

const sortKeyOf = ({ libs }: LicenseItem) => libs.join(' ').toLowerCase();

function compare(one: string, other: string): number {
  if (one === other) return 0;
  return one < other ? -1 : 1;
}
