/*
 * Builds the settings page for the camera given as the second page parameter. When that isn't a
 * `Camera`, nothing is built and the bare markup stays.
 */
import '../../../../css/advanced/pages/pageSystemCameraSettings.css';
import { Camera } from '../../../api-v2/video/Camera';
import type { PageScript } from '../ConfigPage';
import { CameraSettingsPage } from '../cameras/CameraSettingsPage';

export { default as markup } from '../../../../partials/pageSystemCameraSettings.html?raw';

/** One camera of a system. */
export const start: PageScript = (page) => {
  const [, camera] = page.parameters;
  if (camera instanceof Camera) new CameraSettingsPage(page, camera);
};
