import type { Place } from '../core/elements';

/** Hides and shows the left column, from the tool bar. */
export class HideShowNav {
  constructor(readonly config: { hideShowNav: Place }) {}
}
