import type { Camera } from '../../../api-v2/video/Camera';
import { publish } from '../../core/bus';
import type { PanelIndex } from '../../core/messages';
import { mode } from '../../core/types';
import { state } from '../../state/state';

/** Shows the camera itself again in place of its digital-PTZ view. */
export function leaveView(panel: PanelIndex, { sourceCamera }: Camera): void {
  const search = state.modes.main === mode.search ? state.search : undefined;
  publish('attachItemPanel', panel, sourceCamera, true, search);
  publish('panelDigitalPtzDestroyed', panel, sourceCamera);
}
