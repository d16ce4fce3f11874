import { delay } from 'es-toolkit';
import ApplicationActions from './actions/ApplicationActions';
import HostDeviceActions from './actions/HostDeviceActions';
import { followMicrophone } from './libs/audio/followMicrophone';
import { followDeviceSize } from './libs/device/followDeviceSize';
import { removeSharedFiles } from './libs/device/sharedFiles';
import ApplicationStore from './stores/ApplicationStore';
import { applyDefaults } from './utils/backup/Defaults';
import { identifyInstallation } from './utils/installation';
import { AudioPlaybackManager } from './utils/managers/AudioPlaybackManager';
import { NeedManager } from './utils/managers/NeedManager';
import { PanelAudioManager } from './utils/managers/PanelAudioManager';
import { PlaybackManager } from './utils/managers/PlaybackManager';
import { PushClientManager } from './utils/managers/PushClientManager';
import { RefusalManager } from './utils/managers/RefusalManager';
import { SearchManager } from './utils/managers/SearchManager';
import { SecurityIntegrationActionManager } from './utils/managers/SecurityIntegrationActionManager';
import { ThumbnailManager } from './utils/managers/ThumbnailManager';
import { TourManager } from './utils/managers/TourManager';
import { UrlManager } from './utils/managers/UrlManager';
import { openStorage } from './utils/storage/openStorage';
// These last as long as the page, as the stores do.
import './utils/managers/logouts';
import './utils/managers/renewLogins';

// A store joins the dispatcher when its module loads. One that came with a page would have missed the start.
import.meta.glob('./stores/**/*Store.ts', { eager: true });

/** Milliseconds for which a first run waits for the built-in defaults. Later than that, they are applied in sight. */
const DEFAULTS_PATIENCE = 3000;

/**
 * Starts what lives as long as the application and is no component, until the returned function is called.
 * The order matters: the language is known before any store loads, and the built-in defaults ask what was loaded.
 */
export async function startManagers(): Promise<() => void> {
  ApplicationActions.setPreferredLanguage(KZ.getLocale()?.tag() ?? 'en');
  const urlManager = new UrlManager({
    import: ApplicationActions.loadRestoreFileUri,
    importContent: ApplicationActions.setRestoreFile,
  });
  const closeStorage = await openStorage();
  identifyInstallation();
  void removeSharedFiles();
  const defaults = applyDefaults();
  // Once anything is drawn, something is stored. Ended then, the application would never have a first run again.
  if (ApplicationStore.isFirstRun()) await Promise.race([defaults, delay(DEFAULTS_PATIENCE)]);
  const managers = [
    new SecurityIntegrationActionManager(),
    new TourManager(),
    new AudioPlaybackManager(),
    new PanelAudioManager(),
    new RefusalManager(),
    new ThumbnailManager(),
    new SearchManager(),
    new PushClientManager(),
    new NeedManager(),
    new PlaybackManager(),
  ];
  const unfollowMicrophone = followMicrophone((isAvailable) =>
    HostDeviceActions.audioCaptureSupported.defer(isAvailable),
  );
  const unfollowDeviceSize = followDeviceSize(() => HostDeviceActions.sizeChanged.defer());

  return () => {
    urlManager.cleanup();
    closeStorage();
    unfollowMicrophone();
    unfollowDeviceSize();
    for (const manager of managers) manager.cleanup();
  };
}
