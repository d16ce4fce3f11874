import { useEffect, useState } from 'react';
import type { LicenseItem } from '../../libs/LicenseItem';
import { readLicenses } from './licenseList';

type LicensesState =
  { state: 'loading' } | { state: 'failed' } | { state: 'loaded'; licenses: readonly LicenseItem[] };

/** The list is part of the build. Once read it holds for the whole run, so that its entries stay the same ones. */
let loaded: Extract<LicensesState, { state: 'loaded' }> | undefined;

/** Gives the licences of the libraries that the application ships. */
export function useLicenses(): LicensesState {
  const [result, setResult] = useState<LicensesState>(loaded ?? { state: 'loading' });
  useEffect(() => {
    if (loaded) return;
    let isShown = true;
    const show = (next: LicensesState) => isShown && setResult(next);
    readLicenses().then(
      (licenses) => {
        loaded ??= { state: 'loaded', licenses };
        show(loaded);
      },
      () => show({ state: 'failed' }),
    );
    return () => {
      isShown = false;
    };
  }, []);
  return result;
}
