/*
 * Draws the root of the application: either the page shown during a reset or everything else. The
 * running part combines monitors, dialogs and the page router as siblings, and joins some of them
 * only when a site or an ability of the phone calls for it. What it shows depends on stores, which
 * it follows through useStores, and not on props.
 */
import { PLAYBACK_ENGINES, RendererContextWrapper } from '@brinmoor/renderer';
import { useEffect } from 'react';
import styles from './App.module.css';
import { MessageDialog } from './common/components/MessageDialog';
import { ignoreStrayTaps } from './common/gestures/ignoreStrayTaps';
import { getPhoneShell } from './host/phoneShell';
import {
  ApplyDefaultsDialog,
  FullScreenContainer,
  GlobalDialogContainer,
  IdleTimeout,
  InAppNotification,
  NavigationDrawer,
  ReloadMonitor,
  RestoreDialog,
  SiteMonitors,
  SleepMonitor,
} from './lateParts';
import { Logger } from './libs/Logger';
import { useStores } from './libs/useStores';
import { useTexts } from './libs/useTexts';
import { ModalContainer } from './modals/ModalContainer';
import { ConnectionStateMonitor } from './monitors/ConnectionStateMonitor';
import { EventMonitorEventsMonitor } from './monitors/EventMonitorEventsMonitor';
import { FormerArrangementMonitor } from './monitors/FormerArrangementMonitor';
import { followDeviceNetwork } from './monitors/followDeviceNetwork';
import { followRunState } from './monitors/followRunState';
import { HardwareBackButtonMonitor } from './monitors/HardwareBackButtonMonitor';
import { PushNotifyMonitor } from './monitors/PushNotifyMonitor';
import { Initializer } from './monitors/startup/Initializer';
import { VideoPushRegistrationMonitor } from './monitors/VideoPushRegistrationMonitor';
import { PageRouter } from './PageRouter';
import { selectSource } from './panels/selectSource';
import { ResettingPage } from './ResettingPage';
import { Snackbar } from './Snackbar';
import ApplicationStore from './stores/ApplicationStore';
import ServiceStore from './stores/ServiceStore';
import StartupStore from './stores/StartupStore';

const rendererLogger = Logger.getLogger('Renderer');

/**
 * The two branches are different components, so the start of a reset unmounts the whole running
 * part, with its monitors and effects, and the end of it mounts a new one with fresh state.
 */
export function App() {
  useTexts();
  const isResetting = useStores(ApplicationStore.isResetting);
  return isResetting ? <ResettingPage /> : <RunningApp />;
}

/** Everything that exists on every page. Of two layers at the same height, the later one lies above. */
function RunningApp() {
  // There may be no phone shell, hence the optional access below: without one, neither the reload
  // monitor nor the sleep monitor is mounted.
  const phone = getPhoneShell();
  // They come after the first page, and only where there is something to look after.
  const hasSite = useStores(() => StartupStore.isComplete() && ServiceStore.getEnabledServices().length > 0);
  // These functions are handed to React as the effects themselves, so whatever function they
  // return is the cleanup. They run once per mount and must not rely on values from the drawing.
  useEffect(followRunState, []);
  useEffect(followDeviceNetwork, []);
  useEffect(ignoreStrayTaps, []);

  // Only the page router lies inside the renderer's context; the dialogs and the drawer are
  // outside and cannot read it. The order of siblings matters as well: the snackbar and the
  // full-screen container follow the pages so that they can cover them.
  return (
    <div className={styles.root}>
      <Initializer />
      {hasSite && <SiteMonitors />}
      <PushNotifyMonitor />
      <ConnectionStateMonitor />
      <FormerArrangementMonitor />
      <HardwareBackButtonMonitor />
      <VideoPushRegistrationMonitor />
      <EventMonitorEventsMonitor />
      <MessageDialog />
      <RestoreDialog />
      <ApplyDefaultsDialog />
      <GlobalDialogContainer />
      <ModalContainer />
      <NavigationDrawer />
      <InAppNotification />
      <RendererContextWrapper
        playbackEngines={PLAYBACK_ENGINES}
        onSelectSource={selectSource}
        logger={rendererLogger}
      >
        <PageRouter />
      </RendererContextWrapper>
      <Snackbar />
      <FullScreenContainer />
      <IdleTimeout />
      {phone?.reloadCauses && <ReloadMonitor />}
      {phone?.wakeLock && <SleepMonitor />}
    </div>
  );
}
