/*
 * Lists the name, recorder, frame rate and resolution of a camera. Only the name can be edited,
 * and a new one is sent to the recorder by an action; the row goes on showing camera.name, so a
 * refused name doesn't stay. The last two rows are disabled because they only inform.
 */
import CameraActions from '../../../actions/CameraActions';
import { PageSection } from '../../../common/pageSections/PageSection';
import { PageSectionItem } from '../../../common/pageSections/PageSectionItem';
import { PageSectionTextInputItem } from '../../../common/pageSections/PageSectionTextInputItem';
import { numberText } from '../../../libs/numberTexts';
import { formatString } from '../../../libs/UiUtils';
import type { RecorderCamera } from '../../../types/Camera';
import { ServerSectionItem } from './ServerSectionItem';

type InfoSectionProps = {
  camera: RecorderCamera;
  /** Set where the user may not give the camera another name. */
  disabled: boolean;
};

/** What the recorder tells of a camera. */
export function InfoSection({ camera, disabled }: InfoSectionProps) {
  // A missing width or height is shown as 0, so a camera without a known size reads 0x0.
  const { width, height } = camera.resolution();
  // A negative rate stands for an unknown one. Zero is a real value and is shown as a number.
  const frameRate = camera.frameRate();
  return (
    <PageSection header={KZ.N_('Information')}>
      <PageSectionTextInputItem
        name={KZ.N_('Name')}
        dialogTitle={KZ.N_('Edit Camera Name')}
        type="text"
        value={camera.name}
        disabled={disabled}
        isRequired
        onChange={(name) => CameraActions.setCameraName({ camera, name })}
      />
      <ServerSectionItem camera={camera} />
      <PageSectionItem name={KZ.N_('Frame Rate')} disabled>
        {frameRate < 0 ? KZ._('Unknown') : formatString(KZ._('{0} fps'), [numberText(frameRate)])}
      </PageSectionItem>
      <PageSectionItem name={KZ.N_('Resolution')} disabled>
        {formatString(KZ._('{0}x{1}'), [width ?? 0, height ?? 0])}
      </PageSectionItem>
    </PageSection>
  );
}
