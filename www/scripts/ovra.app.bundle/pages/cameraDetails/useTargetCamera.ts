import { useEffect } from 'react';
import ApplicationActions from '../../actions/ApplicationActions';
import ServerActions from '../../actions/ServerActions';
import { runLater } from '../../libs/flux/runLater';
import { type PageType, PageTypes } from '../../libs/PageTypes';
import { UxConstants } from '../../libs/UxConstants';
import { useStores } from '../../libs/useStores';
import type { OsdSettings } from '../../libs/video/OSD';
import { getServerProgress } from '../../stores/aggregators/fetchProgress';
import { may } from '../../stores/aggregators/may';
import CameraDetailsPageStore from '../../stores/CameraDetailsPageStore';
import CameraStore from '../../stores/CameraStore';
import ServerStore from '../../stores/ServerStore';
import { ARCHIVE_KEY_SUFFIX, type RecorderCamera } from '../../types/Camera';
import { CameraSourceTypes } from '../../types/CameraSourceTypes';
import { serverKeyFromCameraKey } from '../../types/StoreUtils';
import { giveWay } from '../../utils/giveWay';

export type TargetCamera = {
  camera: RecorderCamera;
  /** What is known of the text on its picture. */
  osd?: OsdSettings;
  /** Whether the user may watch it live. */
  canWatch: boolean;
  /** Whether the user may change its settings on the recorder. */
  canEdit: boolean;
};

/**
 * Gives the camera that a page is about. There is none while its recorder is connecting. Where the recorder has none
 * for the page, or is gone, the page gives way to the one before.
 */
export function useTargetCamera(page: PageType): TargetCamera | undefined {
  const target = useStores(findTarget);
  const isMissing = target === 'missing';
  useEffect(() => {
    if (isMissing) runLater(() => leave(page));
  }, [page, isMissing]);
  return typeof target === 'object' ? target : undefined;
}

function findTarget(): TargetCamera | 'awaited' | 'missing' {
  const key = CameraDetailsPageStore.getTargetCameraKey();
  const server = ServerStore.getServerByKey(serverKeyFromCameraKey(key));
  const camera = CameraStore.getCameraByKey(key);
  if (camera?.sourceType === CameraSourceTypes.nvr) {
    return {
      camera,
      osd: CameraStore.getOsdForCamera(camera),
      canWatch: may('watch', camera),
      canEdit: may('configure', camera),
    };
  }
  const isListDue = server && getServerProgress(server, ServerActions.fetchCameras) === 'loading';
  return isListDue && !key.endsWith(ARCHIVE_KEY_SUFFIX) ? 'awaited' : 'missing';
}

function leave(page: PageType): void {
  // The page before the display settings is about the same camera.
  if (page === PageTypes.cameraDetailsDisplay) {
    ApplicationActions.removePageFromHistory(PageTypes.cameraDetails);
  }
  const hasLeft = giveWay(page, () => ApplicationActions.changePage(PageTypes.live));
  if (!hasLeft) return;
  ApplicationActions.setSnackbar({
    message: KZ._('The settings of this camera are not available.'),
    timeout: UxConstants.timeout.slow,
  });
}
