import type * as KZWEB2 from '../../../api-v2';
import { formatString } from '../../libs/UiUtils';

/** What a screen reader says of a control, such as "Unlock, Front Door Lock": many of them bear the same word. */
export const nameControl = (action: string, { name }: KZWEB2.SecurityIntegrationsDeviceSensor): string =>
  formatString(KZ._('{0}, {1}'), [action, name]);
