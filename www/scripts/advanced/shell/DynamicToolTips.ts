import type { Place } from '../core/elements';
import type { MessageName } from '../core/messages';

/** Gives a tool tip to every label that is cut off. */
export class DynamicToolTips {
  constructor(
    readonly config: { rootNode: Place; selector: string; recalculationEvents: readonly MessageName[] },
  ) {}
}
