import { appFlux } from '../libs/appFlux';
import type { StoredDocument } from '../types/StoredDocument';

/** How the pad looks that steers cameras. */
export type PtzSettings = {
  /** Percent. */
  opacity: number;
};

/** What the user can set for video and display. */
class SettingsActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }

  updateImageQuality(quality: number) {
    return quality;
  }

  updatePtz(settings: PtzSettings) {
    return settings;
  }

  updateCameraListThumbnailEnabled(isEnabled: boolean) {
    return isEnabled;
  }

  updateAssociationOverlaysEnabled(isEnabled: boolean) {
    return isEnabled;
  }

  updateAssociationLabelsEnabled(isEnabled: boolean) {
    return isEnabled;
  }

  updateInactivityTimeout(minutes: number) {
    return minutes;
  }

  setInactivityTimeoutEnabled(isEnabled: boolean) {
    return isEnabled;
  }
}

const SettingsActions = appFlux.createActions(SettingsActionSet, 'SettingsActions');
export default SettingsActions;
