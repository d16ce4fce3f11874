import type * as KZWEB2 from '../../api-v2';
import { isFreshList } from '../actions/listings';
import ServiceActions from '../actions/ServiceActions';
import { runLater } from '../libs/flux/runLater';
import { getConnectedServices } from '../stores/aggregators/Service';
import { lacksExternalLogin } from './steps/externalLogin';

/**
 * Asks a connected web service for its recorders once more, unless it has just listed them. One may have another name by now,
 * and those without a log-in tell it nowhere else.
 */
export function askForServers(service: KZWEB2.Service): void {
  if (!isFreshList(service, ServiceActions.fetchServers)) ServiceActions.lookForServers(service);
}

/** The same for all of them, when the user looks at the recorders, or switches one on. */
export const askForAllServers = (): void =>
  runLater(() => {
    for (const service of getConnectedServices()) if (!lacksExternalLogin(service)) askForServers(service);
  });
