/*
 * Lists the settings for the look of cameras: three switches and two sliders. Each row binds a
 * getter of SettingsStore to an action of SettingsActions and holds no state itself, so the shared
 * row components do the reading, drawing and writing. A new setting needs such a pair and, for a
 * slider, its bounds.
 */
import SettingsActions from '../../../actions/SettingsActions';
import { PageSection } from '../../../common/pageSections/PageSection';
import { UiBounds } from '../../../libs/UiBounds';
import SettingsStore from '../../../stores/SettingsStore';
import { SettingSlider } from '../SettingSlider';
import { SettingSwitch } from '../SettingSwitch';

/** How cameras look, in lists and in panels. */
export const CameraSettingsSection = () => (
  <PageSection header={KZ.N_('Camera Settings')}>
    <CameraThumbnailsSectionItem />
    <AssociationOverlaySectionItem />
    <AssociationLabelsSectionItem />
    <ImageQualitySectionItem />
    <PtzOpacitySectionItem />
  </PageSection>
);

const CameraThumbnailsSectionItem = () => (
  <SettingSwitch
    name={KZ.N_('Display Camera List Thumbnails')}
    description={KZ.N_('Display camera thumbnails in list pages.')}
    setting={{
      get: SettingsStore.getCameraListThumbnailEnabled,
      set: SettingsActions.updateCameraListThumbnailEnabled,
    }}
  />
);

const AssociationOverlaySectionItem = () => (
  <SettingSwitch
    name={KZ.N_('Display Association Overlay')}
    description={KZ.N_('Display camera associations over video panels.')}
    setting={{
      get: SettingsStore.getAssociationOverlaysEnabled,
      set: SettingsActions.updateAssociationOverlaysEnabled,
    }}
  />
);

const AssociationLabelsSectionItem = () => (
  <SettingSwitch
    name={KZ.N_('Display Association Labels')}
    description={KZ.N_('Display camera association labels under each item.')}
    setting={{
      get: SettingsStore.getAssociationLabelsEnabled,
      set: SettingsActions.updateAssociationLabelsEnabled,
    }}
  />
);

/**
 * The stored quality is a small number, and percent is the factor for showing it: 8 appears as
 * 80%, and one step up gives 9, or 90%.
 */
const ImageQualitySectionItem = () => (
  <SettingSlider
    name={KZ.N_('Image Quality')}
    setting={{ get: SettingsStore.getImageQuality, set: SettingsActions.updateImageQuality }}
    bounds={UiBounds.image.quality}
    percent={10}
  />
);

/**
 * Stored on the scale that is shown, so no factor is needed: 50 appears as 50%, and one step down
 * gives 49.
 */
const PtzOpacitySectionItem = () => (
  <SettingSlider
    name={KZ.N_('PTZ Controls Opacity')}
    setting={{
      get: () => SettingsStore.getPtzSettings().opacity,
      // Opacity is one field of the PTZ settings, so only that field is passed on.
      set: (opacity) => SettingsActions.updatePtz({ opacity }),
    }}
    bounds={UiBounds.ptz.controls.opacity}
  />
);
