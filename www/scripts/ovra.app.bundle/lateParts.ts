/*
 * Gives components that the start can do without, by name, while their code sits in one module
 * that is imported later. Each asks `load` for that module and picks its own export.
 */
import { late } from './common/late';
import { untilStartLeavesTime } from './utils/untilThereIsTime';

async function load() {
  // A static import would bring the module along with this one. However many components ask, it is
  // evaluated once.
  await untilStartLeavesTime();
  return import('./parts');
}

export const ApplyDefaultsDialog = late(async () => (await load()).ApplyDefaultsDialog);
export const FullScreenContainer = late(async () => (await load()).FullScreenContainer);
export const GlobalDialogContainer = late(async () => (await load()).GlobalDialogContainer);
export const IdleTimeout = late(async () => (await load()).IdleTimeout);
export const InAppNotification = late(async () => (await load()).InAppNotification);
export const NavigationDrawer = late(async () => (await load()).NavigationDrawer);
export const ReloadMonitor = late(async () => (await load()).ReloadMonitor);
export const RestoreDialog = late(async () => (await load()).RestoreDialog);
export const SiteMonitors = late(async () => (await load()).SiteMonitors);
export const SleepMonitor = late(async () => (await load()).SleepMonitor);
