import { AutoContextIcon } from '../../common/icons/AutoContextIcon';
import { CameraThumbnail } from '../../common/thumbnail/CameraThumbnail';
import { useStores } from '../../libs/useStores';
import SettingsStore from '../../stores/SettingsStore';
import type { Camera } from '../../types/Camera';
import styles from './CamerasListThumbnail.module.css';

type CamerasListThumbnailProps = {
  camera: Camera;
  /** Marks a camera that has further streams. */
  autocontext?: boolean;
};

/** The picture before the lines of a camera's row, unless the user has switched it off. */
export function CamerasListThumbnail({ camera, autocontext = false }: CamerasListThumbnailProps) {
  const display = useStores(SettingsStore.getCameraListThumbnailEnabled);
  return (
    <span className={styles.slot}>
      <CameraThumbnail camera={camera} display={display} />
      <AutoContextIcon display={autocontext} />
    </span>
  );
}
