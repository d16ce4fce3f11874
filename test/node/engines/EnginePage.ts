import { requireDebianPackages } from '../../../scripts/debianPackages.mjs';
import type { Command, Driver, Fields, Size } from './Driver';
import { DISPLAY_PACKAGES, type Display, startDisplay } from './display';
import { FIREFOX_PACKAGES, startFirefox } from './firefox';
import { findElement, waitForRest, watchErrors } from './insidePage.js';
import { Programs } from './Programs';
import { waitFor } from './waitFor';
import { startWebKit, WEBKIT_PACKAGES } from './webKit';

const ENGINES = {
  webkit: { packages: WEBKIT_PACKAGES, start: startWebKit },
  firefox: { packages: FIREFOX_PACKAGES, start: startFirefox },
};

export type Engine = keyof typeof ENGINES;

export const isEngine = (name: string): name is Engine => name in ENGINES;

/** An element that is seen: by a CSS selector, by its whole text or label, or by both. */
export type Target = { selector?: string; name?: string };

const ANY = 'body *';
const DISABLED = ':disabled, [aria-disabled="true"]';

/** A page in WebKit or Firefox, in a browser of its own that keeps nothing and reaches only this machine. */
export class EnginePage {
  readonly #errors: string[] = [];

  private constructor(
    readonly driver: Driver,
    readonly display: Display,
  ) {}

  /** Installs what is missing, opens an empty page of that size, gives it to `use`, and ends all that it has started. */
  static async use<Result>(engine: Engine, size: Size, use: (page: EnginePage) => Promise<Result>) {
    const { packages, start } = ENGINES[engine];
    requireDebianPackages([...DISPLAY_PACKAGES, ...packages]);
    const programs = new Programs();
    try {
      const display = await startDisplay(programs, size);
      const page = new EnginePage(await start(programs, display), display);
      await page.#resize(size);
      return await use(page);
    } finally {
      await programs.stop();
    }
  }

  goto(url: string): Promise<void> {
    return this.#load('Navigate', { url });
  }

  reload(): Promise<void> {
    return this.#load('Refresh');
  }

  /** The value of an expression; a promise is waited for. */
  evaluate<Result>(expression: string): Promise<Result> {
    return this.driver.send('ExecuteScript', { script: `return (${expression});`, args: [] });
  }

  async waitFor(target: Target): Promise<void> {
    await waitFor(JSON.stringify(target), () => this.#find(target));
  }

  /** Waits until it can be clicked. */
  click(target: Target): Promise<void> {
    const selector = `:is(${target.selector ?? ANY}):not(${DISABLED}, :is(${DISABLED}) *)`;
    return this.#sendTo({ ...target, selector }, 'ElementClick');
  }

  /** Types in the place of what the field holds. */
  async type(target: Target, text: string): Promise<void> {
    const field = { selector: 'input, textarea', ...target };
    const script = `return (${findElement})(...arguments)?.value;`;
    await waitFor(`"${text}" in ${JSON.stringify(field)}`, async () => {
      await this.#sendTo(field, 'ElementClear');
      await this.#sendTo(field, 'ElementSendKeys', { text });
      // Clearing is no input in WebKit, and so the page may have filled the field again with what it was told meanwhile.
      return (
        (await this.driver.send('ExecuteScript', { script, args: [field.selector, field.name ?? ''] })) ===
        text
      );
    });
  }

  /** What is seen of the page, as a PNG, once it is at rest. */
  async screenshot(): Promise<Buffer> {
    await this.evaluate(`(${waitForRest})()`);
    return Buffer.from(await this.driver.send<string>('TakeScreenshot'), 'base64');
  }

  /**
   * What the pages have thrown, failed to load or written to the console as an error, each from the end of its
   * loading on. A page that runs `watchErrors` itself is watched from then on.
   */
  async listErrors(): Promise<readonly string[]> {
    this.#errors.push(...(await this.evaluate<string[]>('window.pageErrors?.splice(0) ?? []')));
    return this.#errors;
  }

  /** Gives the page that size; the window is larger by its bars. */
  async #resize({ width, height }: Size): Promise<void> {
    await waitFor(`a page of ${width} × ${height}`, async () => {
      const [barsWidth, barsHeight] = await this.evaluate<[number, number]>(
        '[outerWidth - innerWidth, outerHeight - innerHeight]',
      );
      await this.driver.send('SetWindowRect', {
        x: 0,
        y: 0,
        width: width + barsWidth,
        height: height + barsHeight,
      });
      return this.evaluate(`innerWidth === ${width} && innerHeight === ${height}`);
    });
  }

  async #load(command: Command, fields?: Fields): Promise<void> {
    await this.listErrors();
    await this.driver.send(command, fields);
    await this.evaluate(`(${watchErrors})()`);
  }

  async #find({ selector = ANY, name = '' }: Target): Promise<string | undefined> {
    const script = `return (${findElement})(...arguments);`;
    const element = await this.driver.send<object | null>('ExecuteScript', {
      script,
      args: [selector, name],
    });
    return Object.values(element ?? {})[0];
  }

  async #sendTo(target: Target, command: Command, fields?: Fields): Promise<void> {
    await waitFor(JSON.stringify(target), async () => {
      const id = await this.#find(target);
      if (!id) return undefined;
      await this.evaluate(`(${waitForRest})()`); // the driver would miss what moves
      await this.driver.send(command, { id, ...fields });
      return id;
    });
  }
}
