import { formatString } from '@brinmoor/localization/formatString';
import { publish, subscribe } from '../core/bus';
import { elementOf, type Place } from '../core/elements';
import { _ } from '../core/texts';
import { nameOfTrigger } from '../items/nameOfTrigger';
import { getLoadedSystems } from '../state/queries';
import { softTriggersDialog } from './SoftTriggersDialog';

/**
 * Shows and hides the table of soft triggers, from the tool bar, where some system has any. It bears a mark while the user holds one
 * on, which goes on whatever else they look at.
 */
export class SoftTriggersButton {
  constructor({ softTriggers = 'softTriggers' }: { softTriggers?: Place } = {}) {
    const button = elementOf(softTriggers);
    const offer = () => {
      button.hidden = !getLoadedSystems().some(({ triggers }) => triggers.length > 0);
    };
    offer();
    for (const name of ['serverTriggersLoaded', 'serverLoaded', 'serverLoggedOut'] as const)
      subscribe(name, offer);
    // Or the table would lie empty over the next log-in. One that replaces a lost session brings its rows back.
    subscribe('serverLoggedOut', () => button.hidden && publish('hideDialog', softTriggersDialog));

    subscribe('userActivatedTriggers', (held) => {
      const isHolding = held.length > 0;
      button.classList.toggle('holding', isHolding);
      button.title = isHolding
        ? formatString(_('Held on: {0}'), [held.map(nameOfTrigger).join(', ')])
        : _('Soft Triggers');
    });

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
