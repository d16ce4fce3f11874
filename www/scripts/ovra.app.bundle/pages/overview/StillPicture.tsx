import { useCallback, useState } from 'react';
import type * as KZWEB2 from '../../../api-v2';
import { Poll } from '../../common/Poll';
import { StateLine } from './StateLine';
import styles from './StillPicture.module.css';

/** Enough for a sharp picture in a card; the web service makes it this small. */
const SIZE = { width: 640, height: 360, quality: 6 };

/** The web service makes exactly the size that is asked for, so it must have the camera's shape. */
function sizeFor({ resolution }: KZWEB2.Camera) {
  if (!resolution?.width || !resolution.height) return SIZE;
  const scale = Math.min(1, SIZE.width / resolution.width, SIZE.height / resolution.height);
  return { width: Math.round(resolution.width * scale), height: Math.round(resolution.height * scale) };
}

type PictureState = 'loading' | 'shown' | 'failed';

type StillPictureProps = { camera: KZWEB2.Camera };

/** The picture of a camera, renewed every few seconds. The last one stays until the next one is there. */
export function StillPicture({ camera }: StillPictureProps) {
  const [address, setAddress] = useState<string>();
  const [state, setState] = useState<PictureState>('loading');

  const load = useCallback(async () => {
    const picture = new Image();
    const { width, height } = sizeFor(camera);
    picture.src = camera.getFrame(width, height, SIZE.quality);
    try {
      await picture.decode();
      setAddress(picture.src);
      setState('shown');
    } catch {
      setState('failed'); // the next try follows
    }
  }, [camera]);

  return (
    <Poll action={load}>
      {address && <img className={styles.picture} src={address} alt={camera.name} />}
      {state === 'loading' && <StateLine tone="busy" text={KZ._('Loading ...')} />}
      {state === 'failed' && (
        <div className={styles.failure}>
          <StateLine tone="error" text={KZ._('No picture')} />
        </div>
      )}
    </Poll>
  );
}
