import { useEffect } from 'react';
import CameraActions from '../../../actions/CameraActions';
import { PageSection } from '../../../common/pageSections/PageSection';
import { type OsdFont, type OsdSettings, Position } from '../../../libs/video/OSD';
import type { RecorderCamera } from '../../../types/Camera';
import { FontColorSelectItem } from './FontColorSelectItem';
import { FontDecorationSelectItem } from './FontDecorationSelectItem';
import { FontSelectItem } from './FontSelectItem';
import { FontSizeSelectItem } from './FontSizeSelectItem';
import { OsdRequestStatus } from './OsdRequestStatus';
import { PositionSelectItem } from './PositionSelectItem';
import { TemplateMultiSelectItem } from './TemplateMultiSelectItem';

type OSDSectionProps = {
  camera: RecorderCamera;
  /** Set where the user may only look. */
  disabled: boolean;
  osd?: OsdSettings;
};

/** The text on a camera's picture. The rows show what the recorder has confirmed. */
export function OSDSection({ camera, disabled, osd }: OSDSectionProps) {
  const { source } = camera;
  const lastUpdated = osd?.lastUpdated;
  useEffect(() => CameraActions.getOsdInfo.defer({ camera: source, lastUpdated }), [source, lastUpdated]);

  const change = (values: Partial<OsdSettings>) => {
    if (osd) CameraActions.setOsdInfo({ camera: source, osd: { ...osd, ...values } });
  };
  const changeFont = (values: Partial<OsdFont>) => osd && change({ font: { ...osd.font, ...values } });

  const isLocked = disabled || !osd || osd.position === Position.none;
  /** The list of cameras says nothing of the font, so that of the record is made up until the recorder was asked. */
  const font = lastUpdated && osd?.font;
  const isFontLocked = isLocked || !font;
  return (
    <PageSection header={KZ.N_('On-Screen Display')}>
      <PositionSelectItem
        position={osd?.position}
        disabled={disabled || !osd}
        onChange={(position) => change({ position })}
      />
      <TemplateMultiSelectItem
        camera={camera}
        content={osd?.content}
        disabled={isLocked}
        onChange={(content) => change({ content })}
      />
      <FontSelectItem
        font={font?.name}
        family={font?.family}
        disabled={isFontLocked}
        onChange={(name, family) => changeFont({ name, family })}
      />
      <FontSizeSelectItem
        fontSize={font?.size}
        disabled={isFontLocked}
        onChange={(size) => changeFont({ size })}
      />
      <FontColorSelectItem
        color={font?.color}
        disabled={isFontLocked}
        onChange={(color) => changeFont({ color })}
      />
      <FontDecorationSelectItem
        fontStyle={font?.style}
        weight={font?.weight}
        disabled={isFontLocked}
        onChange={(style, weight) => changeFont({ style, weight })}
      />
      {!font && <OsdRequestStatus camera={camera} />}
    </PageSection>
  );
}
