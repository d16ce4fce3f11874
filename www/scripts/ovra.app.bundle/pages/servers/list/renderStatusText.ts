/*
 * Puts the state of a web service into translated words. Ordinary states come from a table,
 * whereas an error is traced to its cause: first a refused log-in, then a failed search for the
 * address, then the calls that failed. The result depends on what the stores hold at the time, so
 * a caller that shows it has to ask again when they change. What has no text ends as "Unknown" and
 * leaves a warning in the log.
 */
import type * as KZWEB2 from '../../../../api-v2';
import { hasRefusedLogin } from '../../../actions/refusedLogins';
import ServiceActions from '../../../actions/ServiceActions';
import { MIN_SUPPORTED_VERISON } from '../../../libs/connection/readServiceVersion';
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
import { FOREIGN_SERVICE } from '../../../utils/lookForService';
import { VALIDATION_RESPONSE_STRINGS } from '../add/validationResponseStrings';

const logger = Logger.getLogger('Servers');

/** Untranslated, as the next table. */
const STATE_TEXTS: Readonly<Partial<Record<ServiceConnectionStateType, string>>> = {
  [ServiceConnectionState.disabled]: KZ.N_('Disabled'),
  [ServiceConnectionState.connected]: KZ.N_('Connected'),
  [ServiceConnectionState.requiresAuth]: KZ.N_('Login Required'),
  [ServiceConnectionState.connecting]: KZ.N_('Connecting'),
};

/**
 * KZ.N_ only marks a text for translation. KZ._ translates it when it is shown.
 */
const REFUSAL = KZ.N_('The Tessaly login was refused. Check the username and the password.');
const { serverList } = VALIDATION_RESPONSE_STRINGS;

/** In the order of the steps: the first failure is the cause of those that follow. */
const FAILURE_TEXTS = new Map<string, string>([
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

/**
 * Major 7 and minor 6 give "7.6" in place of {0}. A silent service, or one with no recorded
 * reason, gets the default text.
 */
function explainSearch(service: KZWEB2.Service): string {
  const { major, minor } = MIN_SUPPORTED_VERISON;
  switch (ServiceStore.getSearchFailure(service)) {
    case 'unsupported':
      return formatString(KZ._('This web service is too old. It must be version {0} or later.'), [
        `${major}.${minor}`,
      ]);
    case 'foreign':
      return KZ._(FOREIGN_SERVICE);
    default:
      return KZ._(
        'No answer. Check the address, the network, and whether this device trusts the certificate.',
      );
  }
}

/**
 * The order matters: a refused log-in or a service that is cut off is a more exact answer than the
 * list of failed calls, which is consulted only after both.
 */
function explainFailure(service: KZWEB2.Service): string {
  if (hasRefusedLogin(service)) return KZ._(REFUSAL);
  if (isCutOff(service)) return explainSearch(service);
  const calls = Object.entries(APIFetchStore.getAPIFetchStates(service) ?? {});
  // Keeps the names of the calls that ended in an error. With no record of calls the list is
  // empty, and the result is "Unknown".
  const failed = calls.flatMap(([call, state]) => (state === APIFetchState.error ? [call] : []));
  // Goes by the order of the table, not by that of the calls: if FETCH_SERVERS and FETCH_ADDRESSES
  // have both failed, the entry for FETCH_ADDRESSES decides.
  const text = [...FAILURE_TEXTS].find(([call]) => failed.includes(call))?.[1];
  if (text) return KZ._(text);
  // Harmless failures are left out of the warning, so that it names only calls that could explain
  // the state.
  const unknown = failed.filter((call) => !HARMLESS_FAILURES.includes(call));
  logger.warn('unknown connection error', service.name, ...unknown);
  return KZ._('Unknown');
}
