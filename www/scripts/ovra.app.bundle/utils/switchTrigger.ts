import * as KZWEB2 from '../../api-v2';
import SoftTriggerActions from '../actions/SoftTriggerActions';
import { formatString } from '../libs/UiUtils';
import SoftTriggerStore from '../stores/SoftTriggerStore';
import { tellInTurn } from './tellInTurn';
import { whenInReach } from './whenInReach';

const { on, off } = KZWEB2.triggerState;

/**
 * What a tap on a soft trigger does, wherever it is shown: it ends what the user holds on from here, and holds on
 * anything else, also what somebody else has switched on. When the trigger can't be held, the user is told.
 */
export function switchTrigger(softTrigger: KZWEB2.Trigger): void {
  if (SoftTriggerStore.isUserToggled(softTrigger)) {
    SoftTriggerActions.setSoftTriggerState({ softTrigger, state: off }); // it goes off by itself if that fails
    return;
  }
  const tell = (outcome: KZWEB2.SwitchOutcome) => {
    const message = describeFailure(softTrigger.name, outcome);
    if (message) tellInTurn(message, softTrigger.server);
  };
  const switchOn = (listener: KZWEB2.SwitchListener) =>
    SoftTriggerActions.setSoftTriggerState({ softTrigger, state: on }, listener);
  whenInReach(softTrigger.server, (isInReach, afterRefusal) => {
    if (!isInReach) return tell('refused');
    switchOn((outcome) => {
      if (outcome !== 'refused') tell(outcome);
      else afterRefusal((isWorthRepeating) => (isWorthRepeating ? switchOn(tell) : tell(outcome)));
    });
  });
}

function describeFailure(name: string, outcome: KZWEB2.SwitchOutcome): string | undefined {
  switch (outcome) {
    case 'accepted':
      return undefined;
    case 'refused':
      return formatString(KZ._('Unable to perform action on {0}'), [name]);
    case 'unanswered':
      return formatString(KZ._('No answer about {0}. The action may have been carried out.'), [name]);
    case 'released':
      return formatString(KZ._('{0} is no longer held on.'), [name]);
  }
}
