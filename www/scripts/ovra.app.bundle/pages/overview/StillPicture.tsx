import { useCallback, useState } from 'react';
import type * as KZWEB2 from '../../../api-v2';
import { Poll } from '../../common/Poll';
import styles from './StillPicture.module.css';

/** Enough for a sharp picture in a card; the web service makes it this small. */
const SIZE = { width: 640, height: 360, quality: 6 };

type StillPictureProps = { camera: KZWEB2.Camera };

/** The picture of a camera, renewed every few seconds. The last one stays until the next one is there. */
export function StillPicture({ camera }: StillPictureProps) {
  const [address, setAddress] = useState<string>();
  const [hasFailed, setHasFailed] = useState(false);

  const load = useCallback(async () => {
    const picture = new Image();
    picture.src = camera.getFrame(SIZE.width, SIZE.height, SIZE.quality);
    try {
      await picture.decode();
      setAddress(picture.src);
      setHasFailed(false);
    } catch {
      setHasFailed(true); // said on the card; the next try follows
    }
  }, [camera]);

  return (
    <Poll action={load}>
      {address && <img className={styles.picture} src={address} alt={camera.name} />}
      {hasFailed && <p className={styles.failure}>{KZ._('No picture')}</p>}
    </Poll>
  );
}
