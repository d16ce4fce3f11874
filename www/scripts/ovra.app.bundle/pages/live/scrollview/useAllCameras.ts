import { useEffect, useMemo } from 'react';
import PanelActions from '../../../actions/PanelActions';
import { useStores } from '../../../libs/useStores';
import { CAMERAS_PAGE_LIST } from '../../../lists/cameras/cameraRows';
import { getCameras } from '../../../lists/cameras/cameraSelections';
import { getListSort } from '../../../stores/container/list';
import { useContainer } from '../../../stores/container/useContainer';
import PanelStore from '../../../stores/PanelStore';
import { type Camera, recorderCameraOf } from '../../../types/Camera';
import { isInOrder } from './allCameras';

const isShown = (camera: Camera) => recorderCameraOf(camera) !== undefined && !camera.isSearchOnly();

/** The cameras of the scroll view, in the order of the camera picker. The group follows them, with a panel for each. */
export function useAllCameras(id: string): readonly Camera[] {
  const sort = useContainer((state) => getListSort(state, CAMERAS_PAGE_LIST));
  const listed = useStores(() => getCameras(id, sort));
  const cameras = useMemo(() => listed.filter(isShown), [listed]);

  const isFollowed = useStores(() => isInOrder(PanelStore.getCameras(id), cameras));
  useEffect(() => {
    if (isFollowed) return;
    PanelActions.setCameras.defer({ id, cameras: cameras.map((camera, slot) => ({ camera, slot })) });
  }, [id, cameras, isFollowed]);
  return cameras;
}
