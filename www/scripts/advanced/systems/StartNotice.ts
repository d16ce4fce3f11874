import { html, nothing, render } from 'lit-html';
import { subscribe } from '../core/bus';
import { _ } from '../core/texts';

type Notice = { is: 'connecting' } | { is: 'failed'; tryAgain: () => void };

/** Stands in the right area until the page knows what to show there, or tells why it never will. */
export class StartNotice {
  readonly #place = document.createElement('div');
  #notice: Notice = { is: 'connecting' };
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

  tellOfFailure(tryAgain: () => void): void {
    this.#notice = { is: 'failed', tryAgain };
    this.#draw();
  }

  showProgress(): void {
    this.#notice = { is: 'connecting' };
    this.#draw();
  }

  /** Nothing works before the systems are listed, whatever mode the user has chosen meanwhile. */
  #draw(): void {
    const isOver = this.#isModeChosen && this.#areSystemsKnown;
    this.#place.hidden = isOver;
    render(isOver ? nothing : contentOf(this.#notice), this.#place);
  }
}

function contentOf(notice: Notice) {
  if (notice.is === 'connecting') {
    return html`<span class="spinner" aria-hidden="true"></span><p>${_('Connecting to the systems…')}</p>`;
  }
  return html`
    <p>${_('The list of systems could not be loaded.')}</p>
    <button class="fill" type="button" @click=${notice.tryAgain}>${_('Try again')}</button>
  `;
}
