/*
 * Links to the display settings and offers a speed for each kind of PTZ the camera has: none, one
 * or both rows may show. The speeds are read from CameraStore and written back through
 * CameraActions, while the display settings have a page of their own.
 */
import CameraActions from '../../../actions/CameraActions';
import { PageSection } from '../../../common/pageSections/PageSection';
import { PageSectionPageLinkItem } from '../../../common/pageSections/PageSectionPageLinkItem';
import { PageTypes } from '../../../libs/PageTypes';
import { hasDigitalPtzType, isMechanicalPtz } from '../../../libs/video/CameraUtils';
import type { OsdSettings } from '../../../libs/video/OSD';
import CameraStore from '../../../stores/CameraStore';
import type { RecorderCamera } from '../../../types/Camera';
import { SpeedSectionItem } from './SpeedSectionItem';

/**
 * Without osd the link is disabled, as there would be nothing to set on the page it leads to.
 */
type SettingsSectionProps = { camera: RecorderCamera; osd?: OsdSettings };

/** What can be set for a camera. Its speeds are the user's own: they need no right. */
export function SettingsSection({ camera, osd }: SettingsSectionProps) {
  // The camera's key is part of each speed row's React key. Another camera therefore gets a fresh
  // row, and a speed half set for the one before can't carry over. The prefixes keep the two rows
  // of one camera apart.
  const { key, source } = camera;
  return (
    <PageSection header={KZ.N_('Settings')}>
      <PageSectionPageLinkItem
        name={KZ.N_('Display Settings')}
        page={PageTypes.cameraDetailsDisplay}
        disabled={!osd}
      >
        {KZ._('Change display settings for the camera.')}
      </PageSectionPageLinkItem>
      {isMechanicalPtz(camera) && (
        <SpeedSectionItem
          key={`ptz ${key}`}
          name={KZ.N_('PTZ Control Speed')}
          storedSpeed={CameraStore.getPtzSpeed(source)}
          onChange={(speed) => CameraActions.setPtzSpeed({ camera: source, speed })}
        />
      )}
      {hasDigitalPtzType(camera) && (
        <SpeedSectionItem
          key={`digital ${key}`}
          name={KZ.N_('Digital PTZ Control Speed')}
          storedSpeed={CameraStore.getDigitalPtzSpeed(source)}
          onChange={(speed) => CameraActions.setDigitalPtzSpeed({ camera: source, speed })}
        />
      )}
    </PageSection>
  );
}
