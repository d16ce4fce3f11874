/*
 * Puts a live preview of one camera together with the rows that set its on-screen text. Both are
 * fed by a single target looked up for this page type, so picture and rows can't be about
 * different cameras. The target also carries the two rights, one for watching and one for editing.
 */
import { PreviewPage } from '../../common/components/page/PreviewPage';
import { LoadingItems } from '../../common/list/NoItems';
import { SettingsToolbar } from '../../header/SettingsToolbar';
import { PageTypes } from '../../libs/PageTypes';
import { CameraDetailsVideo } from './CameraDetailsVideo';
import { OSDSection } from './osd/OSDSection';
import { useTargetCamera } from './useTargetCamera';

/** The text over a camera's picture, which changes in the preview once the recorder has taken a change. */
export function CameraDisplaySettingsPage() {
  // Without a target there is no preview and the rows give way to a loading list; without the
  // right to watch only the preview is missing.
  const target = useTargetCamera(PageTypes.cameraDetailsDisplay);
  return (
    <PreviewPage
      pageName="camera-display-settings"
      header={<SettingsToolbar sectionName={KZ.N_('Display Settings')} />}
      preview={(bounds) => target?.canWatch && <CameraDetailsVideo bounds={bounds} camera={target.camera} />}
    >
      {target ? (
        <OSDSection camera={target.camera} disabled={!target.canEdit} osd={target.osd} />
      ) : (
        <LoadingItems />
      )}
    </PreviewPage>
  );
}
