import PanelActions from '../../actions/PanelActions';
import { getWantedView, type LiveCamera } from '../../types/LiveCamera';
import { digitalPtzTypes } from '../../types/PtzTypes';
import styles from './FocusToolbar.module.css';
import { DewarpButton, DualViewButton, PanoramaButton } from './ptzModeButtons';

/**
 * The buttons that have the panel in focus show a digital-PTZ view of its camera, or the camera's own picture again. Each
 * says what the user has chosen, also while the view is yet to be made.
 *
 * @param id of the panel group
 * @param searchId of the recorded search over which the view is made; none for live video
 */
export function createViewButtons(id: string, shown: LiveCamera, searchId?: string) {
  const { camera, slot } = shown;
  const toggleView = (isWanted: boolean, type: string) =>
    isWanted
      ? PanelActions.deleteDigitalPtzForSlot({ id, slot })
      : PanelActions.createDigitalPtzForSlot({ id, slot, camera, type, search: searchId });
  const ofView = (type: string) => ({
    active: getWantedView(shown)?.kind === type,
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
