import PanelActions, { type PanelSlot } from '../../actions/PanelActions';
import type { Camera } from '../../types/Camera';
import { digitalPtzTypes } from '../../types/PtzTypes';
import styles from './FocusToolbar.module.css';
import { DewarpButton, DualViewButton, PanoramaButton } from './ptzModeButtons';

/**
 * The buttons that have the panel in focus show a digital-PTZ view of its camera, or the camera's own picture again.
 *
 * @param searchId of the recorded search over which the view is made; none for live video
 */
export function createViewButtons(panel: PanelSlot, camera: Camera, searchId?: string) {
  const toggleView = (isShown: boolean, type: string) =>
    isShown
      ? PanelActions.deleteDigitalPtzForSlot({ ...panel, camera })
      : PanelActions.createDigitalPtzForSlot({ ...panel, camera, type, search: searchId });
  const ofView = (type: string) => ({
    active: camera.getDigitalPtzType() === type,
    className: styles.new,
    onTap: toggleView,
  });
  const { dewarp, panorama, dualView } = digitalPtzTypes;
  return {
    dewarp: <DewarpButton key="dewarp" {...ofView(dewarp)} />,
    panorama: <PanoramaButton key="panorama" {...ofView(panorama)} />,
    dualView: <DualViewButton key="dual-view" {...ofView(dualView)} />,
  };
}
