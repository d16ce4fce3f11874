import { formatString } from '@brinmoor/localization/formatString';
import type { SwitchOutcome } from '../../api-v2/events/TriggerSwitch';
import { _ } from '../core/texts';

/** Says why a trigger or a camera doesn't do what the user wants. */
export function describeOutcome(outcome: Exclude<SwitchOutcome, 'accepted'>, name: string): string {
  if (outcome === 'refused') return formatString(_('Unable to perform action on {0}'), [name]);
  if (outcome === 'released') return formatString(_('{0} is no longer held on.'), [name]);
  return formatString(_('No answer about {0}. The action may have been carried out.'), [name]);
}
