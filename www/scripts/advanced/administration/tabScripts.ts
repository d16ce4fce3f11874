import type { Scripts } from './scripts';

/** As `scripts`, for the tabs of pages. */
export const tabScripts: Scripts = {
  tabSystem: async () => (await import('./tabs/tabSystem')).start,
  tabSystemCameraSettingsDisplay: async () => (await import('./tabs/tabSystemCameraSettingsDisplay')).start,
};
