import type { PageScript } from './ConfigPage';

type ScriptModule = { start: PageScript };

/** What starts the script of each administration page and tab, by the names under which the web service has the markup. */
export const scripts = {
  pageSystems: () => startOf(import('./pages/pageSystems')),
  pageEditSystems: () => startOf(import('./pages/pageEditSystems')),
  pageClient: () => startOf(import('./pages/pageClient')),
  pageSystemInformation: () => startOf(import('./pages/pageSystemInformation')),
  pageSystem: () => startOf(import('./pages/pageSystem')),
  pageSystemAddIpCameras: () => startOf(import('./pages/pageSystemAddIpCameras')),
  pageSystemDeviceSettings: () => startOf(import('./pages/pageSystemDeviceSettings')),
  pageSystemCameraSettings: () => startOf(import('./pages/pageSystemCameraSettings')),
  pageUsers: () => startOf(import('./pages/pageUsers')),
  tabSystem: () => startOf(import('./tabs/tabSystem')),
  tabSystemCameraSettingsDisplay: () => startOf(import('./tabs/tabSystemCameraSettingsDisplay')),
};

export type PageName = keyof typeof scripts;

export const isPageName = (name: string): name is PageName => Object.hasOwn(scripts, name);

async function startOf(module: Promise<ScriptModule>): Promise<PageScript> {
  return (await module).start;
}
