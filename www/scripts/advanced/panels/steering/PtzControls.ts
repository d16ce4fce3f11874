/*
 * Keeps a tool bar button in step with the drawer: enabled and titled by the camera that can be
 * steered, pressed while the dialog is shown. A click only publishes a request.
 */
import { publish, subscribe } from '../../core/bus';
import { elementOf, type Place } from '../../core/elements';
import { _ } from '../../core/texts';
import { followMeant } from '../../items/findMeant';
import { findSteered } from './findSteered';
import { ptzControlsDialog } from './PtzControlsDialog';

/** Opens and closes the drawer that steers cameras, from the tool bar. */
export class PtzControls {
  constructor({ ptzControls }: { ptzControls: Place }) {
    const button = elementOf(ptzControls);
    const name = _('PTZ controls');
    button.ariaLabel = name;
    button.ariaPressed = 'false';

    const offer = () => {
      const steered = findSteered();
      button.toggleAttribute('disabled', !steered);
      button.title = steered
        ? `${name}: ${steered.camera.name}`
        : _('No panel shows a camera that you can steer.');
    };
    followMeant(offer);
    offer();

    const note = (isShown: boolean) => (dialog: string) => {
      // The pressed state follows the dialog's own messages and not the click, so it stays right
      // when the drawer is closed elsewhere or doesn't open.
      if (dialog === ptzControlsDialog) button.ariaPressed = `${isShown}`;
    };
    subscribe('dialogShown', note(true));
    subscribe('dialogHidden', note(false));
    button.addEventListener('click', ({ detail }) => {
      // The second click of a pair has detail 2, and would undo the first.
      if (detail === 2) return; // a double click wants one change
      publish(button.ariaPressed === 'true' ? 'hidePtzControlsDialog' : 'showPtzControlsDialog');
    });
  }
}
