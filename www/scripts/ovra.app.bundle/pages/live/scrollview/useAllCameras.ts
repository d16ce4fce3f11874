/*
 * Keeps a panel group in step with the sorted cameras that the user may list. The list is returned
 * at once, while the group is changed by a deferred action, so for a moment the two can differ.
 */
import { useEffect } from 'react';
import PanelActions from '../../../actions/PanelActions';
import { useStores } from '../../../libs/useStores';
import { CAMERAS_PAGE_LIST } from '../../../lists/cameras/cameraRows';
import { getCameras } from '../../../lists/cameras/cameraSelections';
import { onlyAllowed } from '../../../stores/aggregators/may';
import { getListSort } from '../../../stores/container/list';
import { useContainer } from '../../../stores/container/useContainer';
import PanelStore from '../../../stores/PanelStore';
import type { Camera } from '../../../types/Camera';
import { isInOrder } from './allCameras';

/** The cameras of the scroll view, in the order of the camera picker. The group follows them, with a panel for each. */
export function useAllCameras(id: string): readonly Camera[] {
  const sort = useContainer((state) => getListSort(state, CAMERAS_PAGE_LIST));
  const cameras = useStores(() => onlyAllowed('listCameras', getCameras(id, sort)));

  const isFollowed = useStores(() => isInOrder(PanelStore.getCameras(id), cameras));
  useEffect(() => {
    // A panel with a digital-PTZ view counts as its camera here. Without this check, setting the
    // cameras anew would replace that view with the plain camera.
    if (isFollowed) return;
    PanelActions.setCameras.defer({ id, cameras: cameras.map((camera, slot) => ({ camera, slot })) });
  }, [id, cameras, isFollowed]);
  return cameras;
}
