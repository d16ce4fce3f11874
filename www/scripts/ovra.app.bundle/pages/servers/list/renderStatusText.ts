import type * as KZWEB2 from '../../../../api-v2';
import { hasRefusedLogin } from '../../../actions/refusedLogins';
import ServiceActions, { MIN_SUPPORTED_VERISON } from '../../../actions/ServiceActions';
import { isHttpsOnly } from '../../../libs/connection/enteredAddress';
import { Logger } from '../../../libs/Logger';
import { formatString } from '../../../libs/UiUtils';
import APIFetchStore from '../../../stores/APIFetchStore';
import { HARMLESS_FAILURES, isCutOff } from '../../../stores/aggregators/Service';
import ServiceStore from '../../../stores/ServiceStore';
import { APIFetchState } from '../../../types/APIFetchState';
import {
  ServiceConnectionState,
  type ServiceConnectionStateType,
} from '../../../types/ServiceConnectionState';
import { VALIDATION_RESPONSE_STRINGS } from '../add/validationResponseStrings';

const logger = Logger.getLogger('Servers');

/** Untranslated, as the next table. */
const STATE_TEXTS: Readonly<Partial<Record<ServiceConnectionStateType, string>>> = {
  [ServiceConnectionState.disabled]: KZ.N_('Disabled'),
  [ServiceConnectionState.connected]: KZ.N_('Connected'),
  [ServiceConnectionState.requiresAuth]: KZ.N_('Login Required'),
  [ServiceConnectionState.connecting]: KZ.N_('Connecting'),
};

const SILENCE = KZ.N_('No answer. Check the address, and the network of this device.');
const SECURE_SILENCE = KZ.N_(
  'No answer. Check the address, the network, and whether this device trusts the certificate.',
);
const REFUSAL = KZ.N_('The Tessaly login was refused. Check the username and the password.');
const { serverList } = VALIDATION_RESPONSE_STRINGS;

/** In the order of the steps: the first failure is the cause of those that follow. */
const FAILURE_TEXTS = new Map<string, string>([
  [ServiceActions.PERFORM_PROTOCOL_SELECTION, SILENCE],
  [ServiceActions.PERFORM_BEST_ADDRESS_SELECTION, SILENCE],
  [ServiceActions.PERFORM_LIKELY_ADDRESS_SELECTION, SILENCE],
  [ServiceActions.FETCH_VERSION, serverList],
  [ServiceActions.FETCH_ADDRESSES, serverList],
  [ServiceActions.FETCH_EXTERNAL_AUTH_TYPE, serverList],
  [ServiceActions.PERFORM_EXTERNAL_AUTH_LOGIN, KZ.N_('An error occurred during the Tessaly login.')],
  [ServiceActions.FETCH_SERVERS, serverList],
]);

type ServiceStatus = { service: KZWEB2.Service; status: ServiceConnectionStateType };

/** Says how a web service is doing and, where it has failed, why. */
export function renderStatusText({ service, status }: ServiceStatus): string {
  if (status === ServiceConnectionState.error) return explainFailure(service);
  const text = STATE_TEXTS[status];
  if (!text) logger.warn('unknown connection state', service.name, status);
  return KZ._(text ?? 'Unknown');
}

function explainFailure(service: KZWEB2.Service): string {
  if (hasRefusedLogin(service)) return KZ._(REFUSAL);
  const calls = Object.entries(APIFetchStore.getAPIFetchStates(service) ?? {});
  const failed = calls.flatMap(([call, state]) => (state === APIFetchState.error ? [call] : []));
  const { PERFORM_PROTOCOL_SELECTION, FETCH_VERSION } = ServiceActions;
  // The version is asked for only where something answers, and takes that back if it is too old.
  if (failed.includes(FETCH_VERSION) && failed.includes(PERFORM_PROTOCOL_SELECTION)) {
    const { major, minor } = MIN_SUPPORTED_VERISON;
    const text = KZ._('This web service is too old. It must be version {0} or later.');
    return formatString(text, [`${major}.${minor}`]);
  }

  const cause = [...FAILURE_TEXTS.keys()].find((call) => failed.includes(call));
  const text = cause ? FAILURE_TEXTS.get(cause) : isCutOff(service) ? SILENCE : undefined;
  if (text === SILENCE && isHttpsOnly(ServiceStore.getEnteredUrl(service))) return KZ._(SECURE_SILENCE);
  if (text) return KZ._(text);
  const unknown = failed.filter((call) => !HARMLESS_FAILURES.includes(call));
  logger.warn('unknown connection error', service.name, ...unknown);
  return KZ._('Unknown');
}
