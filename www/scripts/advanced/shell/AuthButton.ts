/*
 * Shows a button for what the authentication in front of the web service allows. Each
 * `authTypeRetrieved` message rebuilds the list of entries, and from its length follow the
 * button's visibility, its title and what a click does. The list is shared between that
 * subscription and the click listener, so a click acts on the latest message.
 */
import { handOf } from '@brinmoor/presses';
import { serviceAuthTypes } from '../../api-v2/head/serviceAuthTypes';
import { subscribe } from '../core/bus';
import { elementOf, type NodeConfig } from '../core/elements';
import { _ } from '../core/texts';
import type { MenuEntry } from '../kit/menu/entries';
import { preloadMenu, showMenu } from '../kit/menu/showMenu';
import { logOutOfService } from '../systems/leaveService';

/** Leads to the Tessaly Manager, and out of its log-in, where the web service stands behind one. */
export class AuthButton {
  constructor({ node = 'authButton' }: NodeConfig = {}) {
    const button = elementOf(node);
    let options: readonly MenuEntry[] = [];
    button.hidden = true;
    subscribe('authTypeRetrieved', (type, { url }) => {
      // With type `qdm`, an http or https address gives two entries and any other address only the
      // log-out; other types give none.
      options =
        type === serviceAuthTypes.qdm
          ? [...toManager(url), { text: _('Logout'), onChoose: logOutOfService }]
          : [];
      button.hidden = options.length === 0;
      if (options.length > 1) preloadMenu();
      const [only] = options;
      button.title = only && options.length === 1 ? only.text : _('Authentication options');
    });
    button.addEventListener('click', (click) => {
      const [only] = options;
      // A single entry runs at once, without a menu.
      if (options.length === 1) return only?.onChoose?.();
      button.classList.add('selected');
      showMenu(options, button, {
        className: 'authButtonMenu',
        outlivesMode: true,
        isByKeyboard: !handOf(click),
        onHidden: () => button.classList.remove('selected'),
      });
    });
  }
}

/** An address that is none would be run as a script, or lead nowhere. */
const toManager = (url = ''): MenuEntry[] =>
  /^https?:/.test(url)
    ? [{ text: _('Go to Tessaly Manager'), onChoose: () => window.location.assign(url) }]
    : [];
