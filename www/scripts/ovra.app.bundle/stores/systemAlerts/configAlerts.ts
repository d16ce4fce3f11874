import type * as KZWEB2 from '../../../api-v2';
import type { NewConfigAlert } from '../../actions/SystemAlertsActions';
import { ConfigAlert, type ConfigAlertError } from '../../libs/SystemAlerts';
import { getServerKey, getServiceKey } from '../../types/StoreUtils';

type ConfigAlerts = readonly ConfigAlert[];

/** Tells of one more error. It takes the place of what was told before of the same call to the same source. */
export function withError(alerts: ConfigAlerts, { service, ...error }: NewConfigAlert): ConfigAlerts {
  const isOther = (known: ConfigAlertError) =>
    getSourceKey(service, known) !== getSourceKey(service, error) || known.call !== error.call;
  const index = alerts.findIndex((alert) => getServiceKey(alert.service) === getServiceKey(service));
  const alert = new ConfigAlert(service, [...(alerts[index]?.errors.filter(isOther) ?? []), error]);
  return index < 0 ? [...alerts, alert] : alerts.with(index, alert);
}

/**
 * Leaves out what the success of a call has mended; the very same alerts when that is nothing. They keep their places,
 * since the user may be about to tap on one.
 */
export const withoutMended = (alerts: ConfigAlerts, sourceKey: string, call: string): ConfigAlerts =>
  withoutErrors(alerts, sourceKey, (error) => error.call === call);

export const withoutService = (alerts: ConfigAlerts, service: KZWEB2.Service): ConfigAlerts =>
  alerts.filter((alert) => getServiceKey(alert.service) !== getServiceKey(service));

/** Leaves out the errors of a recorder. What else is wrong with its web service goes to the end. */
export function withoutServer(alerts: ConfigAlerts, server: KZWEB2.Server): ConfigAlerts {
  const rest = withoutErrors(alerts, getServerKey(server), () => true);
  if (rest === alerts) return alerts;
  const others = withoutService(rest, server.service);
  return [...others, ...rest.filter((alert) => !others.includes(alert))];
}

/** Leaves out errors of a recorder, or of a web service itself, and each alert with its last one. */
function withoutErrors(
  alerts: ConfigAlerts,
  sourceKey: string,
  isOver: (error: ConfigAlertError) => boolean,
): ConfigAlerts {
  const rest = alerts.map((alert) => {
    const { service, errors } = alert;
    const left = errors.filter((error) => getSourceKey(service, error) !== sourceKey || !isOver(error));
    return left.length === errors.length ? alert : new ConfigAlert(service, left);
  });
  return rest.every((alert, index) => alert === alerts[index])
    ? alerts
    : rest.filter(({ errors }) => errors.length > 0);
}

const getSourceKey = (service: KZWEB2.Service, { server }: ConfigAlertError): string =>
  server ? getServerKey(server) : getServiceKey(service);
