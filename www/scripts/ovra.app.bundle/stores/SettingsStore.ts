import { clamp } from 'es-toolkit';
import SettingsActions, { type PtzSettings } from '../actions/SettingsActions';
import { appFlux } from '../libs/appFlux';
import { UiBounds } from '../libs/UiBounds';
import { documentIn, flagIn, numberIn, type StoredDocument } from '../types/StoredDocument';
import type { UsageStat } from '../types/UsageStat';
import { PersistedStoreModel } from './PersistedStoreModel';

type State = {
  ptz: PtzSettings;
  /** What is asked of the web service for every picture, from 1 to 10, the best. */
  quality: number;
  /** What belongs to a camera is drawn over its panel, with or without its name. */
  overlays: { associations: boolean; labels: boolean };
  thumbnails: { cameras: boolean };
  /** Minutes without a touch, after which live video stops. */
  inactivityTimeout: { time: number; enabled: boolean };
};

const DEFAULT_IMAGE_QUALITY = 8;

/** Percent: the picture beneath the pad can still be seen. */
const DEFAULT_PTZ_OPACITY = 50;

/** Minutes. */
const DEFAULT_INACTIVITY_TIMEOUT = 1;

/** The stored document has its members in this order. */
const INITIAL_STATE: State = {
  ptz: { opacity: DEFAULT_PTZ_OPACITY },
  quality: DEFAULT_IMAGE_QUALITY,
  overlays: { associations: true, labels: true },
  thumbnails: { cameras: true },
  inactivityTimeout: { time: DEFAULT_INACTIVITY_TIMEOUT, enabled: false },
};

/** What the document lacks, or has of another kind, stays as it is now. */
function readState(document: StoredDocument, now: State): Required<State> {
  const stored = { ...documentIn(document, 'video'), ...documentIn(document, 'display') };
  const [overlays, timeout] = [documentIn(stored, 'overlays'), documentIn(stored, 'inactivityTimeout')];
  return {
    ptz: { opacity: numberIn(documentIn(stored, 'ptz'), 'opacity') ?? now.ptz.opacity },
    quality: numberIn(stored, 'quality') ?? now.quality,
    overlays: {
      associations: flagIn(overlays, 'associations', now.overlays.associations),
      labels: flagIn(overlays, 'labels', now.overlays.labels),
    },
    thumbnails: { cameras: flagIn(documentIn(stored, 'thumbnails'), 'cameras', now.thumbnails.cameras) },
    inactivityTimeout: {
      time: numberIn(timeout, 'time') ?? now.inactivityTimeout.time,
      enabled: flagIn(timeout, 'enabled', now.inactivityTimeout.enabled),
    },
  };
}

/** What the user has set for video and display. */
class SettingsStoreModel extends PersistedStoreModel<State> {
  constructor() {
    super(INITIAL_STATE, SettingsStoreModel.storageKey, SettingsActions.loadStorageData);
    this.bindListeners({
      onUpdateImageQuality: SettingsActions.updateImageQuality,
      onUpdatePtz: SettingsActions.updatePtz,
      onUpdateCameraListThumbnailEnabled: SettingsActions.updateCameraListThumbnailEnabled,
      onUpdateAssociationOverlaysEnabled: SettingsActions.updateAssociationOverlaysEnabled,
      onUpdateAssociationLabelsEnabled: SettingsActions.updateAssociationLabelsEnabled,
      onUpdateInactivityTimeout: SettingsActions.updateInactivityTimeout,
      onSetInactivityTimeoutEnabled: SettingsActions.setInactivityTimeoutEnabled,
    });
  }

  onLoadStorageData(document: StoredDocument) {
    this.setState(readState(document, this.state));
  }

  onUpdateImageQuality(quality: number) {
    const { min, max } = UiBounds.image.quality;
    this.setState({ quality: clamp(quality, min, max) });
  }

  onUpdatePtz(settings: PtzSettings) {
    const { min, max } = UiBounds.ptz.controls.opacity;
    this.setState({ ptz: { ...settings, opacity: clamp(settings.opacity, min, max) } });
  }

  onUpdateCameraListThumbnailEnabled(cameras: boolean) {
    this.setState({ thumbnails: { cameras } });
  }

  onUpdateAssociationOverlaysEnabled(associations: boolean) {
    this.setState({ overlays: { ...this.state.overlays, associations } });
  }

  onUpdateAssociationLabelsEnabled(labels: boolean) {
    this.setState({ overlays: { ...this.state.overlays, labels } });
  }

  /** No time at all switches the timeout off. */
  onUpdateInactivityTimeout(time: number) {
    this.setState({ inactivityTimeout: { time, enabled: this.state.inactivityTimeout.enabled && time > 0 } });
  }

  onSetInactivityTimeoutEnabled(enabled: boolean) {
    this.setState({ inactivityTimeout: { ...this.state.inactivityTimeout, enabled } });
  }

  static readonly storageKey = 'settings';

  /** A new setting is stored with those for video, wherever it belongs: `readState` looks in both parts. */
  static toStorageData() {
    const { thumbnails, ...video } = SettingsStore.getState();
    return { video, display: { thumbnails } };
  }

  static toExportData() {
    return SettingsStore.toStorageData();
  }

  static getImageQuality(): number {
    return SettingsStore.getState().quality;
  }

  static getPtzSettings(): PtzSettings {
    return SettingsStore.getState().ptz;
  }

  static getAssociationOverlaysEnabled(): boolean {
    return SettingsStore.getState().overlays.associations;
  }

  static getAssociationLabelsEnabled(): boolean {
    return SettingsStore.getState().overlays.labels;
  }

  /** Whether lists of cameras show what each of them sees. */
  static getCameraListThumbnailEnabled(): boolean {
    return SettingsStore.getState().thumbnails.cameras;
  }

  /** Minutes. */
  static getInactivityTimeout(): number {
    return SettingsStore.getState().inactivityTimeout.time;
  }

  static getInactivityTimeoutEnabled(): boolean {
    return SettingsStore.getState().inactivityTimeout.enabled;
  }

  static getUsageStats(): UsageStat[] {
    const { quality, ptz, overlays, thumbnails, inactivityTimeout } = SettingsStore.getState();
    return [
      { name: 'ThumbnailsDisplayed', value: thumbnails.cameras },
      { name: 'AssociationsDisplayed', value: overlays.associations },
      { name: 'ImageQuality', value: quality },
      { name: 'PtzControlsOpacity', value: ptz.opacity },
      { name: 'InactivityTimeout', value: inactivityTimeout.time },
    ];
  }
}

const SettingsStore = appFlux.createStore(SettingsStoreModel, 'SettingsStore');
export default SettingsStore;
