import * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';
import { Logger } from '../libs/Logger';
import { askForState, stateKeys } from '../libs/stateReports';
import { type Renewal, reportList } from './listings';

const logger = Logger.getLogger('SoftTriggerActions');

export type FetchedSoftTriggers = { server: KZWEB2.Server; triggers: readonly KZWEB2.Trigger[] };
/** `state` is one of `KZWEB2.triggerState`. */
export type SwitchedSoftTrigger = { softTrigger: KZWEB2.Trigger; state: number };
/** What has come of a switch: `switched` is the very record that `setSoftTriggerState` has handed to the stores. */
export type SwitchReport = { switched: SwitchedSoftTrigger; outcome: KZWEB2.SwitchOutcome };

/** What can happen to soft triggers, the switches of a recorder. */
class SoftTriggerActionSet {
  fetchSoftTriggers(server: KZWEB2.Server, renewal?: Renewal) {
    const request = askForState();
    let told: readonly KZWEB2.Trigger[] = [];
    const fetchSoftTriggersSuccess = (_server: KZWEB2.Server, triggers: readonly KZWEB2.Trigger[]) => {
      for (const trigger of told) {
        // It was switched after the recorder had been asked.
        if (!request.answer(stateKeys.trigger(trigger))) trigger.state = KZWEB2.triggerState.unknown;
      }
      SoftTriggerActions.fetchSoftTriggersSuccess(server, triggers);
    };
    const actions = { ...SoftTriggerActions, fetchSoftTriggersSuccess };
    const failure = 'Soft triggers retrieval failed';
    const report = reportList(actions, 'fetchSoftTriggers', server, renewal, failure);
    KZWEB2.getTriggers((status, triggers = []) => {
      told = triggers;
      report(status, triggers);
    }, server);
    return renewal ? undefined : server;
  }

  fetchSoftTriggersSuccess(server: KZWEB2.Server, triggers: readonly KZWEB2.Trigger[]): FetchedSoftTriggers {
    return { server, triggers };
  }

  fetchSoftTriggersError(server: KZWEB2.Server) {
    return server;
  }

  /**
   * Switches a trigger, and holds it on until it is switched off.
   *
   * @param listener hears what comes of it, as soon as it is known
   */
  setSoftTriggerState({ softTrigger, state }: SwitchedSoftTrigger, listener?: KZWEB2.SwitchListener) {
    const switched: SwitchedSoftTrigger = { softTrigger, state };
    const report: KZWEB2.SwitchListener = (outcome) => {
      // Whatever status was asked for until now knows nothing of it yet.
      if (outcome === 'accepted') askForState().answer(stateKeys.trigger(softTrigger));
      else if (outcome !== 'refused') askForState().lose(stateKeys.trigger(softTrigger));
      SoftTriggerActions.reportSwitch.defer({ switched, outcome });
      listener?.(outcome);
    };
    try {
      softTrigger.toggle(state, report);
    } catch (error) {
      logger.error('set soft trigger state', error);
      listener?.('refused');
      return undefined;
    }
    return switched;
  }

  reportSwitch(report: SwitchReport) {
    return report;
  }

  /** Has the state of each trigger polled, until as many have unsubscribed as have subscribed. */
  subscribeToTriggerUpdates(...triggers: KZWEB2.Trigger[]) {
    return triggers;
  }

  unsubscribeFromTriggerUpdates(...triggers: KZWEB2.Trigger[]) {
    return triggers;
  }
}

const SoftTriggerActions = appFlux.createActions(SoftTriggerActionSet, 'SoftTriggerActions');
export default SoftTriggerActions;
