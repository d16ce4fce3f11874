/*
 * Turns changes in the list of missing recorders into alerts: it compares the list with that of
 * the last run, withdraws the errors of recorders that have left it and adds an alert for those
 * that are new.
 */
import { differenceBy } from 'es-toolkit';
import type * as KZWEB2 from '../../../api-v2';
import SystemAlertsActions from '../../actions/SystemAlertsActions';
import { followStores } from '../../libs/followStores';
import { getMissingServers } from '../../stores/aggregators/missingServers';
import { getServerState } from '../../stores/aggregators/Server';
import { ConnectionText } from '../../types/ConnectionTypes';
import { getServerKey } from '../../types/StoreUtils';

type Servers = readonly KZWEB2.Server[];

/** Keeps an alert about each recorder that is missing. One that the user has dismissed doesn't come back. */
export class MissingServerManager {
  /**
   * Stays above `cleanup`: fields are set up in order, and the callback there reads this one.
   */
  #told: Servers = [];
  readonly cleanup = followStores(() => this.#tell());

  #tell(): void {
    const [before, missing] = [this.#told, getMissingServers()];
    this.#told = missing;
    for (const server of without(before, missing)) SystemAlertsActions.withdrawErrors(server);
    for (const server of without(missing, before)) {
      const description = KZ._(ConnectionText[getServerState(server)]);
      SystemAlertsActions.addConfigAlert({ service: server.service, server, description });
    }
  }
}

/**
 * Compares by key, so another object for the same recorder is no change.
 */
const without = (servers: Servers, others: Servers): Servers =>
  differenceBy(servers, others, (server) => getServerKey(server));
