import { Repetition } from '@brinmoor/chain';
import { html, render } from 'lit-html';
import { Logger } from '../core/log';
import { _ } from '../core/texts';
import { loadLate, loadQuietly } from '../kit/loadLate';
import { ConfigPage } from './ConfigPage';
import type { Scripts } from './scripts';
import { translateMarkup } from './translateMarkup';

const logger = Logger.getLogger('Administration');

/** What is to be shown. Records of the same ids lead to the same page, however often they were read again. */
export type Wanted = { name: string; systemId?: string | undefined; parameters?: readonly unknown[] };

type StackConfig = {
  place: HTMLElement;
  className: 'pageContainer' | 'tabContainer';
  scripts: Scripts;
  /** A page is in its place, and its script has been started. */
  onLoaded: (page: ConfigPage) => void;
};

/** Shows one page at a time of those that have the same place. Each is loaded when it is first opened. */
export class PageStack {
  readonly #config: StackConfig;
  readonly #pages = new Map<string, ConfigPage>();
  #wanted: Wanted | undefined;
  /** The page that is on its way, by its key. */
  #awaited: string | undefined;
  #shown: ConfigPage | undefined;
  #isVisible = false;
  /** Says why there is no page. */
  #notice: HTMLElement | undefined;
  /** The page that couldn't be loaded, by its key. The user is told of it until it has come. */
  #failed: string | undefined;
  readonly #repetition = new Repetition({
    owner: '',
    getState: () => (this.#failed !== undefined && this.#isVisible ? 'failed' : 'known'),
    ask: () => this.#wanted && void this.open(this.#wanted),
  });

  constructor(config: StackConfig) {
    this.#config = config;
  }

  get wanted(): Wanted | undefined {
    return this.#wanted;
  }

  /** Whether the user can see the place itself. */
  setVisible(isVisible: boolean): void {
    this.#isVisible = isVisible;
    if (isVisible) this.#shown?.show();
    else this.#shown?.hide();
    this.#repetition.follow();
  }

  async open(wanted: Wanted): Promise<void> {
    const key = keyOfPage(wanted);
    this.#wanted = wanted;
    if (key === this.#awaited) return;
    this.#awaited = undefined;
    const known = this.#pages.get(key);
    if (known) return this.#show(known, wanted);
    const load = key === this.#failed ? loadQuietly : loadLate;
    if (key !== this.#failed) this.#clear();
    this.#awaited = key;
    const { name } = wanted;
    try {
      const { scripts } = this.#config;
      const script = Object.hasOwn(scripts, name) && scripts[name];
      if (!script) throw new Error(`There is no page ${name}.`);
      const parts = await load(script);
      if (!parts) throw new Error(`The script of ${name} is missing.`);
      if (key !== this.#awaited) return; // something else has been opened in the meantime
      const page = this.#create(name, parts.markup, wanted);
      parts.start(page);
      this.#awaited = undefined;
      this.#show(page, this.#wanted);
    } catch (error) {
      logger.error(`${name} could not be loaded.`, error instanceof Error ? error.name : typeof error);
      if (key !== this.#awaited) return;
      this.#awaited = undefined;
      this.#pages.get(key)?.end(); // its script has failed
      this.#pages.delete(key);
      if (key !== this.#failed) this.#tellOfFailure(wanted);
      this.#failed = key;
      this.#repetition.follow();
    }
  }

  /** Shows why there is no page. */
  refuse(wanted: Wanted, reason: string): void {
    this.#wanted = wanted;
    this.#awaited = undefined;
    this.#clear();
    this.#tell(reason);
  }

  /** Says for what the user has to wait until `open` brings back the page. They find it as it was, since they haven't left it. */
  pause(reason: string): void {
    this.#awaited = undefined;
    this.#shown?.hide('waiting');
    this.#empty();
    this.#tell(reason);
  }

  /** Ends all pages that are meant, and tells whether one of them was shown or about to be. */
  endAll(isMeant: (page: Wanted) => boolean): boolean {
    for (const [key, page] of this.#pages) {
      if (!isMeant(page)) continue;
      this.#pages.delete(key);
      if (page === this.#shown) this.#shown = undefined;
      page.end();
    }
    if (!this.#wanted || !isMeant(this.#wanted)) return false;
    this.#awaited = undefined;
    return true;
  }

  #create(name: string, markup: string, wanted: Wanted): ConfigPage {
    const container = document.createElement('div');
    container.className = `${this.#config.className} ${name}`;
    container.innerHTML = markup;
    translateMarkup(container);
    this.#config.place.append(container);
    const page = new ConfigPage(name, container, wanted.systemId);
    page.parameters = wanted.parameters ?? [];
    this.#pages.set(keyOfPage(wanted), page);
    return page;
  }

  #show(page: ConfigPage, { parameters = [] }: Wanted): void {
    if (page !== this.#shown) this.#clear();
    this.#notice?.remove();
    page.parameters = parameters;
    page.container.hidden = false;
    this.#shown = page;
    this.#config.onLoaded(page);
    if (this.#isVisible && this.#shown === page) page.show();
  }

  #tellOfFailure(wanted: Wanted): void {
    this.#tell(_('The page could not be loaded.'), () => {
      this.#clear();
      void this.open(wanted);
    });
  }

  #clear(): void {
    this.#shown?.hide();
    this.#shown = undefined;
    this.#empty();
  }

  #empty(): void {
    this.#failed = undefined;
    this.#notice?.remove();
    for (const child of this.#config.place.children) (child as HTMLElement).hidden = true;
  }

  #tell(reason: string, tryAgain?: () => void): void {
    const notice = document.createElement('div');
    this.#notice = notice;
    notice.className = 'startNotice';
    notice.role = 'status';
    render(
      html`
        <p>${reason}</p>
        ${tryAgain && html`<button class="fill" type="button" @click=${tryAgain}>${_('Try again')}</button>`}
      `,
      notice,
    );
    this.#config.place.append(notice);
  }
}

/** Tells pages apart, whichever records they were asked for with. */
export const keyOfPage = ({ name, systemId = '', parameters = [] }: Wanted): string =>
  [name, systemId, ...parameters.map((item) => (item as { id?: unknown })?.id ?? item)].join(' ');
