import type { PageScript } from './ConfigPage';

/** What starts the scripts of pages or tabs, by the names under which the web service has the markup. */
export type Scripts = Readonly<Record<string, () => Promise<PageScript>>>;

export const scripts = {
  pageSystems: async () => (await import('./pages/pageSystems')).start,
  pageEditSystems: async () => (await import('./pages/pageEditSystems')).start,
  pageClient: async () => (await import('./pages/pageClient')).start,
  pageSystemInformation: async () => (await import('./pages/pageSystemInformation')).start,
  pageSystem: async () => (await import('./pages/pageSystem')).start,
  pageSystemAddIpCameras: async () => (await import('./pages/pageSystemAddIpCameras')).start,
  pageSystemDeviceSettings: async () => (await import('./pages/pageSystemDeviceSettings')).start,
  pageSystemCameraSettings: async () => (await import('./pages/pageSystemCameraSettings')).start,
  pageUsers: async () => (await import('./pages/pageUsers')).start,
} satisfies Scripts;
