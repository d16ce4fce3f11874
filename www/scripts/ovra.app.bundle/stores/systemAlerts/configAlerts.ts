import type * as KZWEB2 from '../../../api-v2';
import ServiceActions from '../../actions/ServiceActions';
import type { ConfigAlert } from '../../libs/SystemAlerts';
import { getServerKey, getServiceKey } from '../../types/StoreUtils';

type ConfigAlerts = readonly ConfigAlert[];

/** The calls that look for an address. Their errors say that none answers. */
const ADDRESS_CALLS: readonly string[] = [
  ServiceActions.PERFORM_PROTOCOL_SELECTION,
  ServiceActions.PERFORM_BEST_ADDRESS_SELECTION,
  ServiceActions.PERFORM_LIKELY_ADDRESS_SELECTION,
];
/** The calls whose success proves that one does. */
const ANSWERED_CALLS = [...ADDRESS_CALLS, ServiceActions.FETCH_VERSION, ServiceActions.FETCH_SERVERS];

/**
 * Leaves out what the success of a call has mended; the very same alerts when that is nothing. They keep their places,
 * since the user may be about to tap on one.
 */
export function withoutMended(alerts: ConfigAlerts, sourceKey: string, call: string): ConfigAlerts {
  const concerned = alerts.find((alert) => alert.findError(sourceKey));
  const error = concerned?.findError(sourceKey);
  if (!concerned || !error?.call || !isMendedBy(error.call, call)) return alerts;
  return alerts
    .map((alert) => (alert === concerned ? alert.removeError(error) : alert))
    .filter(({ errors }) => errors.length > 0);
}

const isMendedBy = (failed: string, succeeded: string) =>
  failed === succeeded || (ADDRESS_CALLS.includes(failed) && ANSWERED_CALLS.includes(succeeded));

export const withoutService = (alerts: ConfigAlerts, service: KZWEB2.Service): ConfigAlerts =>
  alerts.filter((alert) => getServiceKey(alert.service) !== getServiceKey(service));

/** Leaves out the error of a recorder. What else is wrong with its web service goes to the end. */
export function withoutServer(alerts: ConfigAlerts, server: KZWEB2.Server): ConfigAlerts {
  const own = alerts.find((alert) => alert.findError(getServerKey(server)));
  const error = own?.findError(getServerKey(server));
  if (!own || !error) return alerts;
  const rest = own.removeError(error);
  return [...withoutService(alerts, server.service), ...(rest.errors.length > 0 ? [rest] : [])];
}
