import { html, render } from 'lit-html';
import { pages } from '../../api-v2/head/pages';
import { publish, subscribe } from '../core/bus';
import { type ContainerConfig, elementOf } from '../core/elements';
import { fetchMarkup } from '../core/fetchMarkup';
import { Logger } from '../core/log';
import { tellOutside } from '../core/outside';
import { _ } from '../core/texts';
import { type Mode, mode } from '../core/types';
import { type PageName, scripts } from './scripts';
import { translateMarkup } from './translateMarkup';

const logger = Logger.getLogger('Administration');

const START_PAGE = 'pageSystems';

/**
 * Shows one administration page at a time. The web service has the markup of each; it is fetched when the page is first
 * opened, and stays. The page's script starts with its markup, and learns by `configPageLoaded` whenever it is shown.
 */
export class SystemsPanel {
  readonly #container: HTMLElement;
  readonly #place: HTMLElement;
  readonly #pages = new Map<PageName, HTMLElement>();
  #wanted: string = START_PAGE;
  #mode: Mode | undefined;

  constructor({ container }: ContainerConfig) {
    this.#container = elementOf(container);
    this.#place = this.#container.querySelector<HTMLElement>('#configPage') ?? this.#container;
    this.#container.classList.add('hide');
    subscribe('loadConfigPage', (name) => this.#open(name));
    subscribe('modeChange', (changed) => {
      if (changed === this.#mode) return;
      this.#mode = changed;
      this.#container.classList.toggle('hide', changed !== mode.configuration);
      if (changed === mode.configuration) this.#open(START_PAGE);
    });
    subscribe('configPageLoaded', (name) =>
      tellOutside(({ Actions }) => Actions.ApplicationActions.configPageLoaded(name)),
    );
  }

  async #open(name: string): Promise<void> {
    this.#wanted = name;
    if (!isPageName(name)) return this.#show();
    const known = this.#pages.get(name);
    if (known) return this.#show(name, known);
    this.#show();
    try {
      const [markup, startPage] = await Promise.all([
        fetchMarkup(`${pages.partial}?file=${name}`),
        scripts[name](),
      ]);
      if (this.#pages.has(name)) return; // it was asked for twice
      const page = document.createElement('div');
      page.className = `pageContainer ${name}`;
      page.innerHTML = markup;
      translateMarkup(page);
      this.#place.append(page);
      this.#pages.set(name, page);
      startPage();
      if (name === this.#wanted) this.#show(name, page);
      else page.hidden = true;
    } catch (error) {
      logger.error(`${name} could not be loaded.`, error instanceof Error ? error.name : typeof error);
      if (name === this.#wanted) this.#tellOfFailure(name);
    }
  }

  /** Without a page, nothing is seen until it has come. */
  #show(name?: PageName, page?: HTMLElement): void {
    for (const other of this.#place.children) (other as HTMLElement).hidden = other !== page;
    if (name && page) publish('configPageLoaded', name, page);
  }

  #tellOfFailure(name: PageName): void {
    const notice = document.createElement('div');
    notice.className = 'startNotice';
    notice.role = 'status';
    const tryAgain = () => {
      notice.remove();
      this.#open(name);
    };
    render(
      html`
        <p>${_('The page could not be loaded.')}</p>
        <button class="fill" type="button" @click=${tryAgain}>${_('Try again')}</button>
      `,
      notice,
    );
    this.#place.append(notice);
    this.#show(undefined, notice);
  }
}

const isPageName = (name: string): name is PageName => Object.hasOwn(scripts, name);
