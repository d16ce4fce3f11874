import { publish, subscribe } from '../core/bus';
import { elementOf, type Place } from '../core/elements';
import { mode } from '../core/types';
import { getLoadedSystems } from '../state/queries';
import { state } from '../state/state';
import { softTriggersDialog } from './SoftTriggersDialog';

/** Shows and hides the table of soft triggers, from the tool bar, where some system has any. */
export class SoftTriggersButton {
  constructor({ softTriggers = 'softTriggers' }: { softTriggers?: Place } = {}) {
    const button = elementOf(softTriggers);
    const offer = () => {
      const isUseful = getLoadedSystems().some(({ triggers }) => triggers.length > 0);
      button.hidden = state.modes.main !== mode.live || !isUseful;
    };
    offer();
    const changes = [
      'modeChange',
      'serverTriggersLoaded',
      'serverLoaded',
      'serverLoggedOut',
      'toolbarLayoutChanged',
    ] as const;
    for (const name of changes) subscribe(name, offer);

    button.ariaPressed = 'false';
    const note = (isShown: boolean) => (name: string) => {
      if (name === softTriggersDialog) button.ariaPressed = `${isShown}`;
    };
    subscribe('dialogShown', note(true));
    subscribe('dialogHidden', note(false));
    button.addEventListener('click', ({ detail }) => {
      if (detail === 2) return; // a double click wants one change
      if (button.ariaPressed === 'true') publish('hideDialog', softTriggersDialog);
      else publish('showSoftTriggersDialog');
    });
  }
}
