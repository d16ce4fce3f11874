/*
 * Turns the state of a web service into a coloured line of text, with the tone from a table and
 * the words from renderStatusText.
 */
import type * as KZWEB2 from '../../../../api-v2';
import { useStores } from '../../../libs/useStores';
import { getServiceStatus } from '../../../stores/aggregators/Service';
import { ServiceConnectionState } from '../../../types/ServiceConnectionState';
import { renderStatusText } from './renderStatusText';
import { StatusLine } from './StatusLine';

const TONES = {
  [ServiceConnectionState.connected]: 'good',
  [ServiceConnectionState.disabled]: 'attention',
  [ServiceConnectionState.requiresAuth]: 'attention',
  [ServiceConnectionState.connecting]: 'attention',
  [ServiceConnectionState.error]: 'bad',
} as const;

/** How a web service is doing. */
export function ServersListServicePlaceholderStatus({ service }: { service: KZWEB2.Service }) {
  // The text is made inside the selector because it depends on more than the status: one failure
  // can follow another while the status stays at error, and the words must still change.
  const { tone, text } = useStores(() => {
    const status = getServiceStatus(service);
    return { tone: TONES[status], text: renderStatusText({ service, status }) };
  });
  return <StatusLine tone={tone}>{text}</StatusLine>;
}
