/*
 * Shows a single row that says in words whether a camera is connected, without video or disabled.
 */
import { PageSection } from '../../../common/pageSections/PageSection';
import { PageSectionItem } from '../../../common/pageSections/PageSectionItem';
import { useStores } from '../../../libs/useStores';
import type { Camera } from '../../../types/Camera';
import { CameraConnectionText, getCameraConnection } from './cameraConnection';

/** How a camera is doing. */
export function StatusSection({ camera }: { camera: Camera }) {
  // Read through the stores, so that the row follows when video is lost or comes back.
  const connection = useStores(() => getCameraConnection(camera));
  return (
    <PageSection header={KZ.N_('Status')}>
      <PageSectionItem name={KZ.N_('Connection Status')} disabled>
        {KZ._(CameraConnectionText[connection])}
      </PageSectionItem>
    </PageSection>
  );
}
