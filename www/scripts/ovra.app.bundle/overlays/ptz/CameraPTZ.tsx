import { useEffect } from 'react';
import CameraActions from '../../actions/CameraActions';
import { useStores } from '../../libs/useStores';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import PanelStore from '../../stores/PanelStore';
import SearchStore from '../../stores/SearchStore';
import SettingsStore from '../../stores/SettingsStore';
import { type Camera, recorderCameraOf } from '../../types/Camera';
import { type PTZControlDirection, PTZControlDirections, ptzTypes } from '../../types/PtzTypes';
import type { OverlayProps } from '../OverlayProps';
import { PTZControls } from './PTZControls';
import { restoreSpeed } from './restoreSpeed';

/** The pad that steers the camera in focus. */
export function CameraPTZ({ id = '', camera, children }: Partial<OverlayProps>) {
  const { isShown, opacity } = useStores([PanelStore, SearchStore, SettingsStore], () => ({
    isShown: camera !== undefined && PanelStore.getDisplay(id).ptz && canSteer(id, camera),
    opacity: SettingsStore.getPtzSettings().opacity,
  }));
  const source = camera && recorderCameraOf(camera);
  useEffect(() => {
    if (source) restoreSpeed(source);
  }, [source]);

  // A press ends where it began, also when the panel has got another camera meanwhile.
  const move = (direction: PTZControlDirection) => camera && CameraActions.ptzMove({ camera, direction });
  const stop = () => move(PTZControlDirections.none);
  return (
    <>
      {isShown && <PTZControls key={camera?.key} opacity={opacity} onPress={move} onPressUp={stop} />}
      {children}
    </>
  );
}

/** Nobody can turn a camera in the past, but a digital-PTZ view can move over a recording. */
function canSteer(groupId: string, camera: Camera): boolean {
  const isRecorded = groupId === PanelGroupTypes.search && Boolean(SearchStore.getSearch());
  return isRecorded ? camera.getPtzType() === ptzTypes.digital : camera.getPtzType() !== ptzTypes.none;
}
