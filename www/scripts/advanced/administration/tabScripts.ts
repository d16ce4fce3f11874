import type { Scripts } from './scripts';

/** As `scripts`, for the tabs of pages. */
export const tabScripts: Scripts = {
  tabSystem: () => import('./tabs/tabSystem'),
  tabSystemCameraSettingsDisplay: () => import('./tabs/tabSystemCameraSettingsDisplay'),
};
