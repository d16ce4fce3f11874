import type { Place } from '../core/elements';

/** Shows and hides the table of soft triggers, from the tool bar. */
export class SoftTriggersButton {
  constructor(readonly config: { softTriggers: Place }) {}
}
