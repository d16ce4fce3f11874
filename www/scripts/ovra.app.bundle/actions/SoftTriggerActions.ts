import * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';
import { Logger } from '../libs/Logger';
import { reportOutcome } from './reportOutcome';

const logger = Logger.getLogger('SoftTriggerActions');

export type FetchedSoftTriggers = { server: KZWEB2.Server; triggers: readonly KZWEB2.Trigger[] };
/** `state` is one of `KZWEB2.triggerState`. */
export type SwitchedSoftTrigger = { softTrigger: KZWEB2.Trigger; state: number };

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

  /** Tells that the user has switched a trigger. Nothing is sent: the client library can't switch one yet. */
  setSoftTriggerState(switched: SwitchedSoftTrigger) {
    return switched;
  }

  /** Has the state of a trigger polled, until as many have unsubscribed as have subscribed. */
  subscribeToTriggerUpdates(trigger: KZWEB2.Trigger) {
    return trigger;
  }

  unsubscribeFromTriggerUpdates(trigger: KZWEB2.Trigger) {
    return trigger;
  }
}

const SoftTriggerActions = appFlux.createActions(SoftTriggerActionSet, 'SoftTriggerActions');
export default SoftTriggerActions;
