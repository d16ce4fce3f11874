import ApplicationActions from '../actions/ApplicationActions';
import VideoPushActions from '../actions/VideoPushActions';
import { PageTypes } from '../libs/PageTypes';
import { getViewForPanelGroup } from '../libs/video/getViewForPanelGroup';
import { LayoutTypes } from '../libs/video/LayoutTypes';
import { type Camera, recorderCameraOf } from '../types/Camera';

/** Lets the user choose the displays that are to show a camera. One of the cloud archive has no live video to send. */
export function offerToDisplays(camera: Camera): void {
  const source = recorderCameraOf(camera);
  if (!source) return;
  const content = getViewForPanelGroup(LayoutTypes[0], [{ camera, slot: 0 }]);
  VideoPushActions.setTargetContent({ service: source.server.service, content });
  ApplicationActions.changePage(PageTypes.videoPushTargetList);
}
