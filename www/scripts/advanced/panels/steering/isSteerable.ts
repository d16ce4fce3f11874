import { ptzTypes } from '../../../api-v2/head/mediaTypes';
import type { Camera } from '../../../api-v2/video/Camera';
import { mode } from '../../core/types';
import { isListed } from '../../items/isListed';
import { isView } from '../../items/isView';
import { getSystem } from '../../state/queries';
import { may } from '../../state/rights';
import { state } from '../../state/state';

/** Whether the user may move a camera now. A mechanical one has others who look through it, and turns in live mode alone. */
export const isSteerable = (camera: Camera): boolean =>
  camera.ptz &&
  getSystem(camera.server.id)?.loaded === true &&
  isListed(camera) &&
  (isView(camera) ||
    (camera.ptzType !== ptzTypes.none && state.modes.main === mode.live && may('steer', camera)));
