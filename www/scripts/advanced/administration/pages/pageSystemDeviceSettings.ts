/*
 * Writes what is known of a device, the first page parameter, into the lines of the page, anew at
 * each showing. A fact that is empty hides its whole line.
 */
import { DeviceConfig } from '../../../api-v2/admin/DeviceConfig';
import { videoStandards } from '../../../api-v2/head/deviceTypes';
import { partOf } from '../../core/elements';
import { _ } from '../../core/texts';
import type { PageScript } from '../ConfigPage';
import { nameSystem } from '../nameSystem';

export { default as markup } from '../../../../partials/pageSystemDeviceSettings.html?raw';

/** The page of a device that is built into its recorder: it tells what the recorder knows of it. */
export const start: PageScript = (page) => {
  nameSystem(page);
  page.whileShown(() => {
    const [device] = page.parameters;
    if (!(device instanceof DeviceConfig)) return;
    // Each key is also the class of the element that shows the fact, so it has to match the
    // markup.
    const facts = {
      deviceName: device.name,
      deviceType: device.model,
      deviceFirmware: device.firmware,
      deviceSerial: device.serial,
      deviceVideoStandard: standardText(device.videoStandard),
    };
    for (const [place, fact] of Object.entries(facts)) {
      const element = partOf(page.container, `.${place}`);
      element.textContent = fact;
      // The second argument also brings a line back once its fact is no longer empty.
      element.closest('.line')?.classList.toggle('hide', fact === '');
    }
  });
};

/**
 * None and unknown give an empty text, which hides the line, while a number outside the table is
 * shown as Unknown.
 */
function standardText(standard: number): string {
  const { none, unknown, ntsc, pal } = videoStandards;
  if (standard === none || standard === unknown) return '';
  return { [ntsc]: _('NTSC'), [pal]: _('PAL') }[standard] ?? _('Unknown');
}
