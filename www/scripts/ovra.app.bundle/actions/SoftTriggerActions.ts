import * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';
import { Logger } from '../utils/Logger';
import { reportOutcome } from './reportOutcome';

const logger = Logger.getLogger('SoftTriggerActions');

export type FetchedSoftTriggers = { server: KZWEB2.Server; triggers: readonly KZWEB2.Trigger[] };

/** What can happen to soft triggers, the switches of a recorder. */
class SoftTriggerActionSet {
  fetchSoftTriggers(server: KZWEB2.Server) {
    const { fetchSoftTriggersSuccess, fetchSoftTriggersError } = SoftTriggerActions;
    const report = reportOutcome(
      logger,
      'fetch soft triggers',
      server,
      fetchSoftTriggersSuccess,
      fetchSoftTriggersError,
    );
    KZWEB2.getTriggers(report, server);
    return server;
  }

  fetchSoftTriggersSuccess(server: KZWEB2.Server, triggers: readonly KZWEB2.Trigger[]): FetchedSoftTriggers {
    return { server, triggers };
  }

  fetchSoftTriggersError(server: KZWEB2.Server) {
    return server;
  }
}

const SoftTriggerActions = appFlux.createActions(SoftTriggerActionSet, 'SoftTriggerActions');
export default SoftTriggerActions;
