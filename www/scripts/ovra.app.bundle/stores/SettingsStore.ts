import { clamp } from 'es-toolkit';
import SettingsActions from '../actions/SettingsActions';
import { documentIn, flagIn, numberIn } from '../types/StoredDocument';
import type { UsageStat } from '../types/UsageStat';
import { createDocumentStore } from './createDocumentStore';

const DocumentStore = createDocumentStore('SettingsStore', 'settings', SettingsActions.loadStorageData);

/** Minutes. */
const DEFAULT_INACTIVITY_TIMEOUT = 1;

const DEFAULT_IMAGE_QUALITY = 8;

/** Percent: the picture beneath the pad can still be seen. */
const DEFAULT_PTZ_OPACITY = 50;

const getInactivitySettings = () =>
  documentIn(documentIn(DocumentStore.getState().document, 'video'), 'inactivityTimeout');

/** What the user has set for video and display. */
const SettingsStore = Object.assign(DocumentStore, {
  /** From 1 to 10, the best. */
  getImageQuality: (): number =>
    numberIn(documentIn(DocumentStore.getState().document, 'video'), 'quality') ?? DEFAULT_IMAGE_QUALITY,

  /** How the pad looks that steers cameras. */
  getPtzSettings(): { opacity: number } {
    const stored = numberIn(
      documentIn(documentIn(DocumentStore.getState().document, 'video'), 'ptz'),
      'opacity',
    );
    return { opacity: clamp(stored ?? DEFAULT_PTZ_OPACITY, 0, 100) };
  },

  /** Minutes without a touch, after which live video stops. */
  getInactivityTimeout: (): number => numberIn(getInactivitySettings(), 'time') ?? DEFAULT_INACTIVITY_TIMEOUT,

  getInactivityTimeoutEnabled: (): boolean => flagIn(getInactivitySettings(), 'enabled'),

  /** Whether lists of cameras show what each of them sees. */
  getCameraListThumbnailEnabled: (): boolean =>
    flagIn(
      documentIn(documentIn(DocumentStore.getState().document, 'display'), 'thumbnails'),
      'cameras',
      true,
    ),

  getUsageStats(): UsageStat[] {
    const { document } = DocumentStore.getState();
    const [video, display] = [documentIn(document, 'video'), documentIn(document, 'display')];
    const stats = [
      { name: 'ThumbnailsDisplayed', value: documentIn(display, 'thumbnails').cameras },
      { name: 'AssociationsDisplayed', value: documentIn(video, 'overlays').associations },
      { name: 'ImageQuality', value: video.quality },
      { name: 'PtzControlsOpacity', value: documentIn(video, 'ptz').opacity },
      { name: 'InactivityTimeout', value: documentIn(video, 'inactivityTimeout').time },
    ];
    return stats.filter((stat): stat is UsageStat => stat.value !== undefined);
  },
});
export default SettingsStore;
