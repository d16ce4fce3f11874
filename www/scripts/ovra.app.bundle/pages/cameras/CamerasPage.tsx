import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import PanelActions from '../../actions/PanelActions';
import { Page } from '../../common/components/page/Page';
import { PageTypes } from '../../libs/PageTypes';
import { useStores } from '../../libs/useStores';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { CamerasList } from '../../lists/cameras/CamerasList';
import { CAMERAS_PAGE_LIST } from '../../lists/cameras/cameraRows';
import CameraStore from '../../stores/CameraStore';
import PanelStore from '../../stores/PanelStore';
import type { Camera } from '../../types/Camera';
import { CamerasToolbar } from './CamerasToolbar';

const { live } = PanelGroupTypes;
const TYPES = [KZWEB2.Camera];

/** Lets the user pick a camera for the live page. */
export function CamerasPage() {
  const shown = useStores([PanelStore], () => PanelStore.getCamerasArray(live));
  return (
    <Page pageName="cameras-page" header={<CamerasToolbar id={CAMERAS_PAGE_LIST} />}>
      <CamerasList id={CAMERAS_PAGE_LIST} types={TYPES} selectedItems={shown} onItemTap={showLive} />
    </Page>
  );
}

function showLive(camera: Camera, isDisabled: boolean): void {
  if (isDisabled) return;
  PanelActions.setCamera({ id: live, camera: CameraStore.getCameraByKey(camera.key) });
  ApplicationActions.changePage(PageTypes.live);
}
