import { elementOf, type Place } from '../core/elements';

/** Shows and hides the table of soft triggers, from the tool bar. There is no table yet. */
export class SoftTriggersButton {
  constructor({ softTriggers }: { softTriggers: Place }) {
    elementOf(softTriggers).toggleAttribute('disabled', true);
  }
}
