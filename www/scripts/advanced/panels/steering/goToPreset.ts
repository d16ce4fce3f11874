import type { Camera } from '../../../api-v2/video/Camera';
import { publish } from '../../core/bus';
import type { PanelIndex } from '../../core/messages';
import { cameraMoves } from '../../systems/cameraMoves';
import { showRest } from './showRest';

/** Sends the camera of a panel to one of its stored positions. */
export function goToPreset(panel: PanelIndex, camera: Camera, presetId: string): void {
  cameraMoves.goToPreset(camera, presetId);
  publish('panelPtzActionPerformed', panel);
  showRest(panel, camera);
}
