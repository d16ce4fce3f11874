/** What exists on every page, and the first picture can do without. It is loaded in one piece after that. */
export { ApplyDefaultsDialog } from './dialogs/ApplyDefaultsDialog';
export { RestoreDialog } from './dialogs/RestoreDialog';
export { FullScreenContainer } from './fullscreen/FullScreenContainer';
export { GlobalDialogContainer } from './GlobalDialogContainer';
export { IdleTimeout } from './IdleTimeout';
export { InAppNotification } from './inappnotification/InAppNotification';
export { ReloadMonitor } from './monitors/ReloadMonitor';
export { SiteMonitors } from './monitors/SiteMonitors';
export { SleepMonitor } from './monitors/SleepMonitor';
export { NavigationDrawer } from './navigationdrawer/NavigationDrawer';
