/*
 * Shows a camera of a group through the common camera row, adding when it is selected, when it is
 * disabled and what a tap does.
 */
import { useStores } from '../../libs/useStores';
import { CamerasListItem } from '../../lists/cameras/CamerasListItem';
import { may } from '../../stores/aggregators/may';
import CameraStore from '../../stores/CameraStore';
import PanelStore from '../../stores/PanelStore';
import { type Camera, getListedKey, recorderCameraOf } from '../../types/Camera';
import { showCameraOnLive } from '../../utils/showOnLive';

type GroupsListItemCameraProps = { camera: Camera };

/** A camera of a group. */
export function GroupsListItemCamera({ camera }: GroupsListItemCameraProps) {
  const isShown = useStores(() => isInOwnView(camera));
  const canWatch = useStores(() => may('watch', camera));
  // A camera for which `recorderCameraOf` finds nothing isn't disabled for that reason; then only
  // the permission decides.
  const isDisabled = !canWatch || recorderCameraOf(camera)?.disabled === true;
  // Whether there is video is asked at the moment of the tap, not while rendering. Without video,
  // the row looks enabled but the tap does nothing.
  const show = () => CameraStore.hasVideo(camera) && showCameraOnLive(camera);
  return (
    <CamerasListItem
      camera={camera}
      selected={isShown}
      disabled={isDisabled}
      onTap={isDisabled ? undefined : show}
    />
  );
}

GroupsListItemCamera.containsText = CamerasListItem.containsText;

/** Whether the user's own live view has the camera, one of its further streams or a part of its picture. */
const isInOwnView = ({ key, children }: Camera): boolean =>
  PanelStore.getCamerasArray(PanelStore.getOwnLiveId())
    .map(getListedKey)
    .some((shown) => shown === key || children.some((child) => shown === child.key));
