/*
 * Shows one camera with its video above and its sections below, all fed by the target that
 * useTargetCamera gives. Until there is a target, the title is empty, the preview stays away and a
 * loading placeholder fills the page. The rights in the target decide the rest: without canWatch
 * there is no video, and without canEdit the info section is disabled.
 */
import { PreviewPage } from '../../common/components/page/PreviewPage';
import { LoadingItems } from '../../common/list/NoItems';
import { BackButton } from '../../header/BackButton';
import { Toolbar } from '../../header/Toolbar';
import { PageTypes } from '../../libs/PageTypes';
import { CameraDetailsVideo } from './CameraDetailsVideo';
import { InfoSection } from './sections/InfoSection';
import { SettingsSection } from './sections/SettingsSection';
import { StatusSection } from './sections/StatusSection';
import { useTargetCamera } from './useTargetCamera';

/** A camera live, with what is known of it and what can be set. */
export function CameraDetailsPage() {
  const target = useTargetCamera(PageTypes.cameraDetails);
  return (
    <PreviewPage
      pageName="camera-details"
      header={<Toolbar left={[<BackButton key="back" />]} title={target?.camera.name} />}
      preview={(bounds) => target?.canWatch && <CameraDetailsVideo bounds={bounds} camera={target.camera} />}
    >
      {target ? (
        <>
          <InfoSection camera={target.camera} disabled={!target.canEdit} />
          <StatusSection camera={target.camera} />
          <SettingsSection camera={target.camera} osd={target.osd} />
        </>
      ) : (
        <LoadingItems />
      )}
    </PreviewPage>
  );
}
