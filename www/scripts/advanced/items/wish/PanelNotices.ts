import { formatString } from '@brinmoor/localization/formatString';
import { html, nothing, render } from 'lit-html';
import { publish } from '../../core/bus';
import type { SystemRecord } from '../../core/records';
import { _ } from '../../core/texts';
import { connectSystem, progressOf } from '../../systems/connectSystem';
import { askForPassword } from '../../systems/logIn';

type Notice = { text?: string; offer?: { name: string; accept: () => void } };

/** Has panels say what they wait for, and offer what the user can do about it. */
export class PanelNotices {
  /** A notice that has not changed stays the same element, which may have the focus. */
  readonly #shown = new Map<number, string>();

  /** Tells how far the panel's system is. Nobody knows the name of one that isn't listed, nor whether it ever will be. */
  showProgress(panel: number, system: SystemRecord | undefined): void {
    if (!system) {
      this.#show(panel, { text: _('Not Connected.') });
      return;
    }
    const { name } = system.server;
    const accept = () => connectSystem(system, 'screen');
    const progress = progressOf(system);
    if (progress === 'failed') {
      const text = formatString(_('You cannot access {0} right now.'), [name]);
      this.#show(panel, { text, offer: { name: _('Try again'), accept } });
    } else if (progress === 'asking' || progress === 'idle') {
      this.#show(panel, { offer: { name: formatString(_('Log in to {0}'), [name]), accept } });
    } else {
      this.#show(panel, { text: formatString(_('Connecting to {0}…'), [name]) });
    }
  }

  /** Tells that a loaded system lacks the panel's item. Whoever has no log-in there may see less than others. */
  showMissing(panel: number, system: SystemRecord): void {
    const { server } = system;
    const text = formatString(_('Not available on {0}.'), [server.name]);
    const name = formatString(_('Log in to {0}'), [server.name]);
    this.#show(panel, {
      text,
      offer: server.isLoggedIn() ? undefined : { name, accept: () => askForPassword(system) },
    });
  }

  /** Tells that only the user knows which view is meant. */
  showSeveral(panel: number, name: string): void {
    this.#show(panel, { text: formatString(_('There are several views named {0}.'), [name]) });
  }

  clear(isMeant: (panel: number) => boolean = () => true): void {
    for (const panel of [...this.#shown.keys()].filter(isMeant)) {
      this.#shown.delete(panel);
      publish('explainEmptyPanel', panel, '');
    }
  }

  #show(panel: number, { text, offer }: Notice): void {
    const said = JSON.stringify([text, offer?.name]);
    if (this.#shown.get(panel) === said) return;
    this.#shown.set(panel, said);
    if (text && !offer) {
      publish('explainEmptyPanel', panel, text);
      return;
    }
    const notice = document.createElement('div');
    notice.className = 'panelNotice';
    render(
      html`
        ${text ? html`<p>${text}</p>` : nothing}
        <button class="fill" type="button" @click=${offer?.accept}>${offer?.name}</button>
      `,
      notice,
    );
    publish('explainEmptyPanel', panel, notice);
  }
}
