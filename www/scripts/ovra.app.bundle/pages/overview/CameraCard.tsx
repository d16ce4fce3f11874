import type * as KZWEB2 from '../../../api-v2';
import { formatString } from '../../libs/UiUtils';
import styles from './CameraCard.module.css';
import { StillPicture } from './StillPicture';

type CameraState = 'disabled' | 'noVideo' | 'live';

const getCameraState = ({ disabled, video }: KZWEB2.Camera): CameraState => {
  if (disabled) return 'disabled';
  return video ? 'live' : 'noVideo';
};

const stateTexts: Record<CameraState, string> = {
  disabled: KZ.N_('Disabled'),
  noVideo: KZ.N_('No video'),
  live: KZ.N_('Live'),
};

function describe({ resolution, frameRate }: KZWEB2.Camera): string {
  if (!resolution) return '';
  const { width, height } = resolution;
  if (frameRate <= 0) return formatString(KZ._('{0} × {1}'), [width, height]);
  return formatString(KZ._('{0} × {1}, {2} frames a second'), [width, height, frameRate]);
}

type CameraCardProps = { camera: KZWEB2.Camera };

/** A camera with its picture, its name and its state. */
export function CameraCard({ camera }: CameraCardProps) {
  const state = getCameraState(camera);
  const text = KZ._(stateTexts[state]);
  return (
    <li className={styles.card}>
      <div className={styles.picture}>
        {state === 'live' ? <StillPicture camera={camera} /> : <p className={styles[state]}>{text}</p>}
      </div>
      <h4>{camera.name}</h4>
      <p className={styles.details}>
        <span className={styles[state]}>{text}</span> {describe(camera)}
      </p>
    </li>
  );
}
