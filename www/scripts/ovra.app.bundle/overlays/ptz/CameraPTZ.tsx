import { use, useEffect } from 'react';
import CameraActions from '../../actions/CameraActions';
import { useStores } from '../../libs/useStores';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import PanelStore from '../../stores/PanelStore';
import SettingsStore from '../../stores/SettingsStore';
import { type Camera, recorderCameraOf } from '../../types/Camera';
import { type PTZControlDirection, PTZControlDirections, ptzTypes } from '../../types/PtzTypes';
import type { OverlayProps } from '../OverlayProps';
import { PlayerContext } from '../PlayerContext';
import { PTZControls } from './PTZControls';
import { restoreSpeed } from './restoreSpeed';
import { useStoppedView } from './useStoppedView';

/** The pad that steers the camera in focus. */
export function CameraPTZ({ id = '', camera, children }: Partial<OverlayProps>) {
  const { isShown, opacity, isLandscape } = useStores(() => ({
    isShown: camera !== undefined && PanelStore.getDisplay(id).ptz && canSteer(id, camera),
    opacity: SettingsStore.getPtzSettings().opacity,
    isLandscape: ApplicationStore.isLandscape(),
  }));
  const steered = camera && canSteer(id, camera) ? recorderCameraOf(camera) : undefined;
  useEffect(() => {
    if (steered) restoreSpeed(steered);
  }, [steered]);

  useStoppedView(use(PlayerContext), id === PanelGroupTypes.search ? camera?.key : undefined);

  // Another camera gets another pad, and so does a turned device: its cells have moved away from under the finger. The
  // old pad ends the press, and stops the camera that it has moved.
  const move = (direction: PTZControlDirection) => camera && CameraActions.ptzMove({ camera, direction });
  const stop = () => move(PTZControlDirections.none);
  return (
    <>
      {isShown && (
        <PTZControls
          key={`${camera?.key} ${isLandscape}`}
          opacity={opacity}
          onPress={move}
          onPressUp={stop}
        />
      )}
      {children}
    </>
  );
}

/** Nobody can turn a camera in the past, but a digital-PTZ view can move over a recording. */
const canSteer = (groupId: string, camera: Camera): boolean =>
  groupId === PanelGroupTypes.search
    ? camera.getPtzType() === ptzTypes.digital
    : camera.getPtzType() !== ptzTypes.none;
