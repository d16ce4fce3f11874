import type { PageScript } from './ConfigPage';

/** A page or a tab. Its markup comes with the script, since the web service may have that of another version after an update. */
export type PageParts = { readonly markup: string; readonly start: PageScript };

/** What loads pages or tabs, by their names. */
export type Scripts = Readonly<Record<string, () => Promise<PageParts>>>;

export const scripts = {
  pageSystems: () => import('./pages/pageSystems'),
  pageEditSystems: () => import('./pages/pageEditSystems'),
  pageClient: () => import('./pages/pageClient'),
  pageSystemInformation: () => import('./pages/pageSystemInformation'),
  pageSystem: () => import('./pages/pageSystem'),
  pageSystemAddIpCameras: () => import('./pages/pageSystemAddIpCameras'),
  pageSystemDeviceSettings: () => import('./pages/pageSystemDeviceSettings'),
  pageSystemCameraSettings: () => import('./pages/pageSystemCameraSettings'),
  pageUsers: () => import('./pages/pageUsers'),
} satisfies Scripts;
