import type { PageScript } from './ConfigPage';

type ScriptModule = { start: PageScript };

/** What starts the scripts of pages or tabs, by the names under which the web service has the markup. */
export type Scripts = Readonly<Record<string, () => Promise<PageScript>>>;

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
} satisfies Scripts;

async function startOf(module: Promise<ScriptModule>): Promise<PageScript> {
  return (await module).start;
}
