import { Icons } from '../../common/icons/Icons';
import { useStores } from '../../libs/useStores';
import { videoSupported } from '../../libs/video/CameraUtils';
import { may } from '../../stores/aggregators/may';
import { type Camera, recorderCameraOf } from '../../types/Camera';
import styles from './CameraIcons.module.css';
import { Sign } from './Sign';

type CameraIconProps = { camera: Camera };

/** Says that there is no video of a camera anywhere. */
export const VideoLossIcon = () => (
  <Sign icon={Icons.videoOff} meaning={KZ._('No video')} className={styles.icon} />
);

/** Says that this device can't play what the camera sends. */
export function UnsupportedIcon({ camera }: CameraIconProps) {
  const source = recorderCameraOf(camera);
  if (!source || videoSupported(source)) return null;
  return <Sign icon={Icons.videoError} meaning={KZ._('Unsupported video format')} className={styles.icon} />;
}

/** Says that the user can steer the camera. */
export function PtzIcon({ camera }: CameraIconProps) {
  const isSteered = useStores(() => camera.isPTZ() && may('steer', camera));
  if (!isSteered) return null;
  return <Sign icon={Icons.ptzCamera} meaning={KZ._('PTZ')} className={styles.icon} />;
}
