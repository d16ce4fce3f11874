/*
 * Gathers the rows for the text on a camera's picture and sends each change to the recorder. It
 * asks the recorder for the full settings when shown, and until they are there the font rows stay
 * empty and locked, with a status line below them. A choice goes out through CameraActions and
 * isn't kept here, so a row changes only when a new osd record comes in.
 */
import { useEffect } from 'react';
import CameraActions from '../../../actions/CameraActions';
import { PageSection } from '../../../common/pageSections/PageSection';
import { type OsdChanges, type OsdSettings, Position } from '../../../libs/video/OSD';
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
  /**
   * Missing as long as nothing is known of the text; all rows are locked then.
   */
  osd?: OsdSettings;
};

/** The text on a camera's picture. The rows show what the recorder has confirmed. */
export function OSDSection({ camera, disabled, osd }: OSDSectionProps) {
  const { source } = camera;
  const lastUpdated = osd?.lastUpdated;
  // Runs again when the camera or the time of the last update changes, so switching cameras asks
  // for the settings of the new one.
  useEffect(() => CameraActions.getOsdInfo.defer({ camera: source, lastUpdated }), [source, lastUpdated]);

  // Takes only what was changed: a new size sends { font: { size } } and names no other setting.
  const change = (changes: OsdChanges) => CameraActions.setOsdInfo({ camera: source, osd: changes });

  // Without a position there is no text to shape, so the other rows are locked. The position row
  // leaves this condition out, or nobody could get from None back to a visible text.
  const isLocked = disabled || !osd || osd.position === Position.none;
  /** The list of cameras says nothing of the font, so that of the record is made up until the recorder was asked. */
  const font = lastUpdated && osd?.font;
  // The font rows also wait for the recorder's answer, while position and template can be used
  // before it.
  const isFontLocked = isLocked || !font;
  return (
    <PageSection header={KZ.N_('On-Screen Display')}>
      <PositionSelectItem
        position={osd?.position}
        disabled={disabled || !osd}
        onChoose={(position) => change({ position })}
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
        onChoose={(name, family) => change({ font: { name, family } })}
      />
      <FontSizeSelectItem
        fontSize={font?.size}
        disabled={isFontLocked}
        onChoose={(size) => change({ font: { size } })}
      />
      <FontColorSelectItem
        color={font?.color}
        disabled={isFontLocked}
        onChoose={(color) => change({ font: { color } })}
      />
      <FontDecorationSelectItem
        fontStyle={font?.style}
        weight={font?.weight}
        disabled={isFontLocked}
        onChoose={(style, weight) => change({ font: { style, weight } })}
      />
      {!font && <OsdRequestStatus camera={camera} />}
    </PageSection>
  );
}
