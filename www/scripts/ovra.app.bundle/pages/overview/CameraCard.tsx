/*
 * Draws one camera as a list item. Its flags decide between a line of text and a picture that
 * renews itself.
 */
import type * as KZWEB2 from '../../../api-v2';
import { formatString } from '../../libs/UiUtils';
import styles from './CameraCard.module.css';
import { StateLine } from './StateLine';
import { StillPicture } from './StillPicture';

type CameraCardProps = { camera: KZWEB2.Camera };

/** A camera with its picture, or the reason why there is none, and its name. */
export const CameraCard = ({ camera }: CameraCardProps) => (
  <li className={styles.card}>
    <div className={styles.picture}>{showPicture(camera)}</div>
    <h4>{camera.name}</h4>
    <p className={styles.details}>{describe(camera)}</p>
  </li>
);

/**
 * The order counts: a disabled camera without video is shown as disabled. Only one that passes
 * both checks asks for pictures.
 */
function showPicture(camera: KZWEB2.Camera) {
  if (camera.disabled) return <StateLine tone="off" text={KZ._('Disabled')} />;
  if (!camera.video) return <StateLine tone="error" text={KZ._('No video')} />;
  return <StillPicture camera={camera} />;
}

/**
 * In English, 1920, 1080 and 25 give "1920 × 1080, 25 frames a second", and a rate of 0 leaves
 * "1920 × 1080".
 */
function describe({ resolution, frameRate }: KZWEB2.Camera): string {
  if (!resolution) return '';
  const { width, height } = resolution;
  if (frameRate <= 0) return formatString(KZ._('{0} × {1}'), [width, height]);
  return formatString(KZ._('{0} × {1}, {2} frames a second'), [width, height, frameRate]);
}
