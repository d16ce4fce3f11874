import type * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';
import { type Camera, recorderCameraOf } from '../types/Camera';
import type { StoredDocument } from '../types/StoredDocument';

export type FetchedPresets = { camera: Camera; presets: readonly KZWEB2.PtzPreset[] };
export type CameraPreset = { camera: Camera; preset: KZWEB2.PtzPreset };

/** What can happen to a camera. */
class CameraActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }

  getPtzPresetsCompleted(fetched: FetchedPresets) {
    return fetched;
  }

  /** Moves a PTZ camera to one of its stored positions. */
  recallPtzPreset({ camera, preset }: CameraPreset): CameraPreset {
    recorderCameraOf(camera)?.recallPtzPreset(preset.id);
    return { camera, preset };
  }
}

const CameraActions = appFlux.createActions(CameraActionSet, 'CameraActions');
export default CameraActions;
