import { delay } from 'es-toolkit';
import ApplicationActions from './actions/ApplicationActions';
import HostDeviceActions from './actions/HostDeviceActions';
import ApplicationStore from './stores/ApplicationStore';
import { AudioCaptureController } from './utils/audio/AudioCaptureController';
import { AudioPlaybackController } from './utils/audio/AudioPlaybackController';
import { applyDefaults } from './utils/Defaults';
import { PanelAudioManager } from './utils/PanelAudioManager';
import { SecurityIntegrationActionManager } from './utils/SecurityIntegrationActionManager';
import { openStorage } from './utils/storage/openStorage';
import { TourManager } from './utils/TourManager';
import { UrlManager } from './utils/UrlManager';
import { VersionManager } from './utils/VersionManager';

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
  const defaults = applyDefaults();
  // Once anything is drawn, something is stored. Ended then, the application would never have a first run again.
  if (ApplicationStore.isFirstRun()) await Promise.race([defaults, delay(DEFAULTS_PATIENCE)]);
  const managers = [
    new VersionManager(),
    new SecurityIntegrationActionManager(),
    new TourManager(),
    new PanelAudioManager(),
  ];
  AudioCaptureController.init();
  HostDeviceActions.audioPlaybackSupported(AudioPlaybackController.isSupported());
  HostDeviceActions.audioPlaybackRequiresUserInteraction(AudioPlaybackController.isLocked());

  return () => {
    urlManager.cleanup();
    closeStorage();
    for (const manager of [...managers, AudioPlaybackController, AudioCaptureController]) manager.cleanup();
  };
}
