import type * as KZWEB2 from '../../api-v2';
import { isFreshList } from '../actions/listings';
import ServiceActions from '../actions/ServiceActions';

/**
 * Asks a connected web service for its recorders once more, unless it has just listed them. One may have another name by now,
 * and those without a log-in tell it nowhere else.
 */
export function askForServers(service: KZWEB2.Service): void {
  if (!isFreshList(service, ServiceActions.fetchServers)) ServiceActions.lookForServers(service);
}
