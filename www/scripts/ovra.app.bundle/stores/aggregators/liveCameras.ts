import ServerActions from '../../actions/ServerActions';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import type { Camera } from '../../types/Camera';
import CameraStore from '../CameraStore';
import PanelStore from '../PanelStore';
import { getFetchProgress } from './fetchProgress';

/** The cameras that the live page leads through. */
export const getPageableCameras = (): readonly Camera[] =>
  CameraStore.getCameras(undefined, { disabled: true, archive: true }).filter(
    (camera) => camera.hasVideo() && !camera.isSearchOnly(),
  );

/**
 * Whether an empty panel of the live page will get a camera by itself: one that it is waiting for, or one of the first
 * that any recorder lists. Where no recorder is in use, or none answers, nothing will come.
 */
export function isCameraExpected(slot: number): boolean {
  if (PanelStore.isCameraAwaited(PanelGroupTypes.live, slot)) return true;
  if (!PanelStore.isLiveUntouched()) return false;
  return (
    getPageableCameras().length > 0 || getFetchProgress(ServerActions.fetchCameras, '').state === 'loading'
  );
}
