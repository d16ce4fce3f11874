import { elementOf, type Place } from '../core/elements';

/** Shows and hides the dialog that steers a camera, from the tool bar. There is nothing to steer yet. */
export class PtzControls {
  constructor({ ptzControls }: { ptzControls: Place }) {
    elementOf(ptzControls).toggleAttribute('disabled', true);
  }
}
