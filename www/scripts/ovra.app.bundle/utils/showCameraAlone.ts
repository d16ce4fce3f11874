import ApplicationActions from '../actions/ApplicationActions';
import PanelActions from '../actions/PanelActions';
import TourActions from '../actions/TourActions';
import { PageTypes } from '../libs/PageTypes';
import { LayoutTypes } from '../libs/video/LayoutTypes';
import { PanelGroupTypes } from '../libs/video/PanelGroupTypes';
import type { Camera } from '../types/Camera';
import { clearTheWay } from './clearTheWay';

const { live } = PanelGroupTypes;

/** Opens the live page on one camera in a single panel. It is the user's choice, and takes the place of a tour. */
export function showCameraAlone(camera: Camera): void {
  clearTheWay(live);
  TourActions.removeTour(live);
  PanelActions.setLayout({ id: live, layout: LayoutTypes[0] });
  PanelActions.setCamera({ id: live, camera, slot: 0 });
  ApplicationActions.changePage(PageTypes.live);
}
