import { formatString } from '../../../libs/UiUtils';
import type { FormErrors } from '../../../types/FormTypes';
import { type AddServerData, hasServers } from './AddServerData';
import { VALIDATION_RESPONSE_STRINGS } from './validationResponseStrings';

/** How far the form has come with its address, and the words for it: translated or not. */
export type AddressStatus = {
  state: 'untested' | 'invalid' | 'searching' | 'failed' | 'empty' | 'found' | 'loginFailed';
  text: string;
};

export function getAddressStatus(data: AddServerData, { url, serverResponse }: FormErrors): AddressStatus {
  const { serverCount, serverName } = data;
  const { searching } = VALIDATION_RESPONSE_STRINGS;
  if (url) return { state: 'invalid', text: url };
  if (serverResponse === searching) return { state: 'searching', text: searching };
  if (serverResponse) return { state: hasServers(data) ? 'loginFailed' : 'failed', text: serverResponse };
  if (serverCount === '') return { state: 'untested', text: '' };
  if (serverCount === '0') {
    const text = KZ._(
      'This web service has no servers yet. Ask its administrator, or enter another address.',
    );
    return { state: 'empty', text };
  }
  const text =
    serverCount === '1'
      ? formatString(KZ._('{0} found.'), [serverName])
      : formatString(KZ._('{0} servers found.'), [serverCount]);
  return { state: 'found', text };
}

/** Whether the test button takes a tap. While a test runs, the tap cancels it. */
export const canTest = (data: AddServerData, { state }: AddressStatus): boolean =>
  data.url.trim() !== '' && state !== 'invalid' && !hasServers(data);
