import { formatString } from '@brinmoor/localization/formatString';
import { maximumEnabledServers } from '../core/limits';
import { _ } from '../core/texts';
import { showAlert } from '../kit/modal/showAlert';

/** Tells whoever wants to connect one more system why it has to wait. */
export function tellOfLimit(): void {
  const text = _('Maximum servers enabled is {0}, please disable one or more servers and try again.');
  showAlert(formatString(text, [maximumEnabledServers]), _('Max Enabled Servers'));
}
