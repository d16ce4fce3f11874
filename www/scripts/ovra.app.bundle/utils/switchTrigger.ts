import * as KZWEB2 from '../../api-v2';
import SoftTriggerActions from '../actions/SoftTriggerActions';
import TapActions from '../actions/TapActions';
import TapStore from '../stores/TapStore';
import { carryOutTap } from './carryOut';
import { tellFailure } from './tellFailure';

const { on, off } = KZWEB2.triggerState;

/**
 * What a tap on a soft trigger does, wherever it is shown: it ends what the user holds on from here, and holds on
 * anything else, also what somebody else has switched on. When the trigger can't be held, the user is told.
 */
export function switchTrigger(softTrigger: KZWEB2.Trigger): void {
  if (TapStore.isWantedOn(softTrigger)) switchOff(softTrigger);
  else switchOn(softTrigger);
}

function switchOn(softTrigger: KZWEB2.Trigger): void {
  const tap = { item: softTrigger, action: on };
  const fail = (failure: Parameters<typeof tellFailure>[1]) => {
    tellFailure(softTrigger, failure);
    TapActions.endTap.defer(tap);
  };
  carryOutTap<Exclude<KZWEB2.SwitchOutcome, 'released'>>(tap, {
    send: (onAnswer) =>
      SoftTriggerActions.setSoftTriggerState({ softTrigger, state: on }, (outcome) =>
        outcome === 'released' ? fail(outcome) : onAnswer(outcome),
      ),
    isRefusal: (outcome) => outcome === 'refused',
    onEnd: (outcome) => (outcome === 'accepted' ? TapActions.advanceTap.defer(tap, 'taken') : fail(outcome)),
  });
}

/** What hasn't left yet is only taken back: somebody else may hold the trigger on. */
function switchOff(softTrigger: KZWEB2.Trigger): void {
  const isUnsent = TapStore.getStage(softTrigger) === 'waiting';
  const tap = { item: softTrigger, action: off };
  TapActions.beginTap(tap);
  if (isUnsent) {
    TapActions.endTap(tap);
    return;
  }
  TapActions.advanceTap(tap, 'sent');
  // It goes off by itself if that fails.
  SoftTriggerActions.setSoftTriggerState({ softTrigger, state: off }, () => TapActions.endTap.defer(tap));
}
