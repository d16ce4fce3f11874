import { Camera } from '../../../api-v2/video/Camera';
import type { PageScript } from '../ConfigPage';
import { OsdTab } from '../cameras/OsdTab';

export { default as markup } from '../../../../partials/tabSystemCameraSettingsDisplay.html?raw';

/** The name of a camera, and the text that stands in its picture. */
export const start: PageScript = (page) => {
  const [, camera] = page.parameters;
  if (camera instanceof Camera) new OsdTab(page, camera);
};
