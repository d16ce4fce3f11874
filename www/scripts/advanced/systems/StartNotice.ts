import { hurry } from '@brinmoor/chain';
import { html, nothing, render } from 'lit-html';
import { subscribe } from '../core/bus';
import { _ } from '../core/texts';

/** Stands in the right area until the page knows what to show there, and tells why it doesn't. */
export class StartNotice {
  readonly #place = document.createElement('div');
  #hasFailed = false;
  #isModeChosen = false;
  #areSystemsKnown = false;

  constructor(area: HTMLElement) {
    this.#place.className = 'startNotice';
    this.#place.role = 'status';
    area.append(this.#place);
    subscribe('modeChange', () => {
      this.#isModeChosen = true;
      this.#draw();
    });
    subscribe('serverListRetrieved', () => {
      this.#areSystemsKnown = true;
      this.#draw();
    });
    this.#draw();
  }

  /** Stays through further attempts, which come by themselves, unless the user asks for one. */
  tellOfFailure(hasFailed = true): void {
    this.#hasFailed = hasFailed;
    this.#draw();
  }

  /** Nothing works before the systems are listed, whatever mode the user has chosen meanwhile. */
  #draw(): void {
    const isOver = this.#isModeChosen && this.#areSystemsKnown;
    this.#place.hidden = isOver;
    render(isOver ? nothing : this.#hasFailed ? this.#drawFailure() : progress(), this.#place);
  }

  #drawFailure() {
    const tryAgain = () => {
      this.tellOfFailure(false);
      hurry();
    };
    return html`
      <p>${_('The list of systems could not be loaded.')}</p>
      <button class="fill" type="button" @click=${tryAgain}>${_('Try again')}</button>
    `;
  }
}

const progress = () =>
  html`<span class="spinner" aria-hidden="true"></span><p>${_('Connecting to the systems…')}</p>`;
