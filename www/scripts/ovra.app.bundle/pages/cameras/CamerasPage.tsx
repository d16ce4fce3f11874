import * as KZWEB2 from '../../../api-v2';
import PanelActions from '../../actions/PanelActions';
import { Page } from '../../common/components/page/Page';
import { useStores } from '../../libs/useStores';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { CamerasList } from '../../lists/cameras/CamerasList';
import { CAMERAS_PAGE_LIST } from '../../lists/cameras/cameraRows';
import CameraStore from '../../stores/CameraStore';
import PanelStore from '../../stores/PanelStore';
import type { Camera } from '../../types/Camera';
import { makeRoomOnLive, showOnLive } from '../../utils/showOnLive';
import { CamerasToolbar } from './CamerasToolbar';

const { live } = PanelGroupTypes;
const TYPES = [KZWEB2.Camera];

/** Lets the user pick a camera for the selected panel of the live page, or else for the first free one. */
export function CamerasPage() {
  const shown = useStores(() => PanelStore.getCamerasArray(PanelStore.getOwnLiveId()));
  return (
    <Page pageName="cameras-page" header={<CamerasToolbar id={CAMERAS_PAGE_LIST} />}>
      <CamerasList id={CAMERAS_PAGE_LIST} types={TYPES} selectedItems={shown} onItemTap={pick} />
    </Page>
  );
}

function pick(picked: Camera, isDisabled: boolean): void {
  if (isDisabled) return;
  showOnLive((focus) => {
    const slot = makeRoomOnLive(picked);
    const camera = CameraStore.getCameraByKey(picked.key);
    PanelActions.setCamera({ id: live, camera, slot });
    // Whoever picks another camera for the panel in focus goes on with that panel.
    if (focus?.slot === slot) PanelActions.setFocusCamera({ groupId: live, camera, slot });
  });
}
