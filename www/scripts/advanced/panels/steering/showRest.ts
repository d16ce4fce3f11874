import type { Camera } from '../../../api-v2/video/Camera';
import { publish } from '../../core/bus';
import type { PanelIndex } from '../../core/messages';
import { whenTold } from '../../systems/cameraMoves';

/** Shows where the camera of a panel has come to rest, once it has been told all: where a search rests, no other picture comes. */
export const showRest = (panel: PanelIndex, camera: Camera): void =>
  whenTold(camera, () => publish('loadFramePanel', panel));
