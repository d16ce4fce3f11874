import type { Place } from '../core/elements';

/** Shows and hides the dialog that steers a camera, from the tool bar. */
export class PtzControls {
  constructor(readonly config: { ptzControls: Place }) {}
}
