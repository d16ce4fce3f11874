import { useEffect } from 'react';
import PanelActions from '../../actions/PanelActions';
import { getVideoDimensions, type Size } from '../../common/components/page/previewBounds';
import { useStores } from '../../libs/useStores';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { DetailsPagePanelGroup } from '../../panels/DetailsPagePanelGroup';
import PanelStore from '../../stores/PanelStore';
import { Camera, type RecorderCamera } from '../../types/Camera';

const GROUP = PanelGroupTypes.cameraDetails;

type CameraDetailsVideoProps = {
  /** The largest size that the video may have. */
  bounds: Size;
  camera: RecorderCamera;
};

/** A camera live. */
export function CameraDetailsVideo({ bounds, camera }: CameraDetailsVideoProps) {
  const { source, key } = camera;
  const placed = useStores(() => PanelStore.getCameraForSlot(GROUP, 0)?.camera);
  const isPlaced = placed?.source === source;
  useEffect(() => {
    if (!isPlaced) PanelActions.setCamera.defer({ id: GROUP, slot: 0, camera: new Camera(source) });
  }, [source, isPlaced]);

  // The group keeps the camera of the last visit until it gets this one.
  return (
    <div style={getVideoDimensions(bounds, camera.resolution())}>
      {placed?.key === key && <DetailsPagePanelGroup groupId={GROUP} />}
    </div>
  );
}
