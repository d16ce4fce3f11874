import { watchFields } from '@brinmoor/credentials/watchFields';
import { formatString } from '@brinmoor/localization/formatString';
import { untilReleased } from '@brinmoor/presses';
import { html, nothing, render } from 'lit-html';
import { publish, subscribe } from '../core/bus';
import { elementOf, type NodeConfig } from '../core/elements';
import { _ } from '../core/texts';
import { glyph } from '../kit/glyph';
import { type Modal, openModal } from '../kit/modal/openModal';
import { findServerFromId } from '../state/queries';
import { state } from '../state/state';
import { refusalTextOf } from './refusalTextOf';

type Question = { host: string; port: number | string; systemId: string };

/**
 * Asks for the user name and password of one system after the other. The latest question comes first, unless the user is
 * typing already: a password must not go to another system.
 */
export class LoginCredentialsDialog {
  readonly #content: HTMLElement;
  /** Those that wait, the next one last. */
  #waiting: Question[] = [];
  #open: { question: Question; modal: Modal<'ok' | 'cancel'> } | undefined;
  /** The systems for which a password has been typed, so that another question means that it was wrong. */
  readonly #answered = new Set<string>();

  constructor({ node = 'loginCredentialsDialog' }: NodeConfig = {}) {
    this.#content = elementOf(node);
    subscribe('displayLoginCredentialsDialog', (host, port, systemId) => this.#ask({ host, port, systemId }));
    subscribe('withdrawLoginQuestion', (systemId) => this.#withdraw(systemId));
  }

  #ask(question: Question): void {
    this.#waiting = this.#waiting.filter(({ systemId }) => systemId !== question.systemId);
    if (!this.#open) {
      this.#waiting.push(question);
      this.#showNext();
      return;
    }
    const { question: shown, modal } = this.#open;
    if (shown.systemId === question.systemId) return;
    if (this.#isTouched()) {
      this.#waiting.push(question);
      return;
    }
    this.#waiting.push(shown, question);
    modal.close();
  }

  #withdraw(systemId: string): void {
    this.#waiting = this.#waiting.filter((question) => question.systemId !== systemId);
    if (this.#open?.question.systemId === systemId) this.#open.modal.close();
  }

  /** A question that comes by itself would take the focus from what is being held, such as a camera. */
  #showNext(): void {
    const isReleased = untilReleased();
    if (isReleased) return void isReleased.then(() => this.#open || this.#showNext());
    const next = this.#waiting.pop();
    if (next) this.#show(next);
  }

  #show(question: Question): void {
    this.#draw(question);
    const name = findServerFromId(question.systemId)?.name;
    const modal = openModal({
      title: name ? formatString(_('Log in to {0}'), [name]) : _('Log In'),
      content: this.#content,
      buttons: {
        ok: { id: 'ok', text: _('OK'), disabled: true },
        cancel: { text: _('Cancel') },
      },
      size: { width: 400 },
      onClosed: (by) => {
        stopWatching();
        const { username, password } = this.#typed;
        render(nothing, this.#content); // and with it what was typed
        this.#open = undefined;
        if (by === 'cancel') publish('loginCanceled', question.systemId);
        if (by === 'ok' && username && password) {
          this.#answered.add(question.systemId);
          publish('loginWithCredentials', question.systemId, username, password);
        }
        if (!this.#open) this.#showNext();
      },
    });
    this.#open = { question, modal };
    const stopWatching = watchFields(this.#fields(), (areFilled) =>
      modal.changeButton('ok', { disabled: !areFilled }),
    );
    this.#fields()[0]?.focus();
  }

  #draw({ host, port, systemId }: Question): void {
    const entry = state.serversInfo.find(({ instance }) => instance.server.id === systemId);
    const refusal = this.#answered.delete(systemId) && entry?.loginError ? refusalTextOf(entry) : undefined;
    render(
      html`
        <form id="credentialsForm">
          <p class="line">${glyph('server')}<span>${port === '' ? host : `${host}:${port}`}</span></p>
          <label class="field">
            <span class="column">${_('Username')}</span>
            <input id="usernamePrompt" class="fieldValue" autocomplete="username" spellcheck="false" />
          </label>
          <label class=${refusal ? 'field bad' : 'field'}>
            <span class="column">${_('Password')}</span>
            <input
              id="passwordPrompt"
              class="fieldValue"
              type="password"
              autocomplete="current-password"
              aria-invalid=${refusal !== undefined}
            />
          </label>
          ${refusal ? html`<p class="bad" role="alert">${refusal}</p>` : nothing}
        </form>
      `,
      this.#content,
    );
  }

  /** A blank may have been pasted with the name. In a password it counts. */
  get #typed() {
    const [username = '', password = ''] = this.#fields().map(({ value }) => value);
    return { username: username.trim(), password };
  }

  #fields = () => [...this.#content.querySelectorAll<HTMLInputElement>('.fieldValue')];

  #isTouched = () => this.#fields().some(({ value }) => value !== '');
}
