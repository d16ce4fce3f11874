import { learnPlace } from '../../../api-v2/camera/learnPlace';
import { digitalPtzTypes, ptzDirections } from '../../../api-v2/head/mediaTypes';
import type { Camera } from '../../../api-v2/video/Camera';
import { publish } from '../../core/bus';
import type { PanelIndex } from '../../core/messages';
import { showDigitalView, untilMade } from '../../items/digitalViews';
import { isView } from '../../items/isView';
import { state } from '../../state/state';
import { cameraMoves } from '../../systems/cameraMoves';
import type { Rectangle } from '../letterbox';
import { forgetRoom } from './canMove';
import { cutOut } from './cutOut';

/** What has been selected last in each panel. Those before it that still wait for an answer count no more. */
const latest = new Map<PanelIndex, Rectangle>();

/**
 * Shows a part of a camera's present picture, in a digital-PTZ view that is made where there is none.
 * @param part each side from 0 to 1
 */
export async function zoomTo(panel: PanelIndex, camera: Camera, part: Rectangle): Promise<void> {
  const kind = digitalPtzTypes.normal;
  latest.set(panel, part);
  const view = await (isView(camera) ? untilMade(camera) : showDigitalView({ panel, camera, kind }));
  const isWanted = () => latest.get(panel) === part && state.currentPanelItems.items[Number(panel)] === view;
  const shown = view && isWanted() && (await learnPlace(view));
  if (!shown || !isWanted()) return;
  const onShown = () => {
    forgetRoom();
    publish('panelPtzActionPerformed', panel, ptzDirections.zoomIn);
  };
  const { x, y, width, height } = cutOut(part, shown);
  cameraMoves.attempt(view, () => view.setDigitalPtzRectangle(onShown, x, y, width, height));
}
