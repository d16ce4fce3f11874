/*
 * Tells in the place of the missing font whether the settings are still loading or have failed to
 * load, and offers another try after a failure. The request reports its outcome through
 * CameraStore.
 */
import CameraActions from '../../../actions/CameraActions';
import { TextButton } from '../../../common/buttons/TextButton';
import { RequestStatusTypes } from '../../../libs/RequestStatusTypes';
import { useStores } from '../../../libs/useStores';
import CameraStore from '../../../stores/CameraStore';
import type { RecorderCamera } from '../../../types/Camera';
import styles from './OsdRequestStatus.module.css';

/** Says why the settings of a camera's text aren't there yet. */
export function OsdRequestStatus({ camera }: { camera: RecorderCamera }) {
  // Any status but a failure reads as loading, even before a request has begun. A new try is made
  // without a time of last update.
  const hasFailed = useStores(() => CameraStore.getOsdStatus(camera) === RequestStatusTypes.failed);
  return (
    <div className={styles.status} role="status">
      <span>
        {hasFailed
          ? KZ._('The display settings could not be loaded.')
          : KZ._('Loading the display settings…')}
      </span>
      {hasFailed && (
        <TextButton onTap={() => CameraActions.getOsdInfo({ camera: camera.source })}>
          {KZ._('Try Again')}
        </TextButton>
      )}
    </div>
  );
}
