import { publish, subscribe } from '../../core/bus';
import { elementOf, type Place } from '../../core/elements';
import { _ } from '../../core/texts';
import { listOffered } from './offered';
import { ptzControlsDialog } from './PtzControlsDialog';

/** Opens and closes the drawer that steers cameras, from the tool bar. */
export class PtzControls {
  constructor({ ptzControls }: { ptzControls: Place }) {
    const button = elementOf(ptzControls);
    const name = _('PTZ controls');
    button.ariaLabel = name;
    button.ariaPressed = 'false';

    let isChecking = false;
    const offer = () => {
      isChecking = false;
      const isUseful = listOffered().length > 0;
      button.toggleAttribute('disabled', !isUseful);
      button.title = isUseful ? name : _('No panel shows a camera that you can steer.');
    };
    // Others hear of the same change later, and many panels change together.
    const offerSoon = () => {
      if (isChecking) return;
      isChecking = true;
      queueMicrotask(offer);
    };
    for (const change of ['panelAttachedItem', 'panelDetachedItem', 'modeChange', 'serverLoaded'] as const)
      subscribe(change, offerSoon);
    offer();

    const note = (isShown: boolean) => (dialog: string) => {
      if (dialog === ptzControlsDialog) button.ariaPressed = `${isShown}`;
    };
    subscribe('dialogShown', note(true));
    subscribe('dialogHidden', note(false));
    button.addEventListener('click', () => {
      publish(button.ariaPressed === 'true' ? 'hidePtzControlsDialog' : 'showPtzControlsDialog');
    });
  }
}
