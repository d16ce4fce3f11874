import { mkdtemp, readFile, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type BrowserContext, chromium, type Page } from 'playwright';
import { transformWithOxc } from 'vite';
import { DemoService } from '../../demo/DemoService';
import type { DemoOptions } from '../../demo/steering';
import { findChromium } from '../../scripts/chromium.mjs';

export const PHONE = { width: 390, height: 844 };

/** A browser with a profile on the disk, as a user has it, and a web service whose one recorder wants a log-in. */
export class Installation {
  #browser: BrowserContext | undefined;

  private constructor(
    readonly demo: DemoService,
    readonly profile: string,
  ) {}

  /** Makes one, gives it to `measure`, and removes it. */
  static async use<Result>(
    options: DemoOptions,
    measure: (installation: Installation) => Promise<Result>,
  ): Promise<Result> {
    const demo = await DemoService.start({ recorders: ['northGate'], ...options });
    const installation = new Installation(demo, await mkdtemp(join(tmpdir(), 'bench-')));
    try {
      return await measure(installation);
    } finally {
      await installation.#browser?.close();
      await demo.stop();
      await rm(installation.profile, { recursive: true, force: true, maxRetries: 5 });
    }
  }

  /** Ends the browser that runs, and starts another with what that one has stored. */
  async launch(): Promise<BrowserContext> {
    await this.#browser?.close();
    const options = { executablePath: findChromium(), viewport: PHONE, locale: 'en-US' };
    this.#browser = await chromium.launchPersistentContext(this.profile, options);
    return this.#browser;
  }

  /** Does in a first run what a newcomer does. The password is in the vault afterwards. */
  async addWebService(application: string): Promise<void> {
    const page = await (await this.launch()).newPage();
    await page.goto(application);
    await page.getByRole('button', { name: 'Decline' }).click();
    await page.getByRole('textbox', { name: 'Address' }).fill(this.demo.url);
    await page.getByRole('button', { name: 'NEXT' }).click();
    await page.getByLabel('Username', { exact: true }).fill('operator');
    await page.getByLabel('Password', { exact: true }).fill('pä ss&1');
    await page.getByRole('button', { name: 'LOGIN' }).click();
    await page.getByRole('heading', { name: 'Get Started' }).waitFor({ state: 'detached' });
    await this.#browser?.close();
  }
}

/** Until a page is there, and nothing is under way any more. */
export async function waitForPage(page: Page, title: string): Promise<void> {
  await page.getByRole('heading', { name: title, exact: true }).waitFor();
  await page.waitForLoadState('networkidle');
}

/** A file of `bench/pages/` as a script that runs before a page's own. It can import nothing. */
export async function readProbe(name: string): Promise<string> {
  const file = `bench/pages/${name}.ts`;
  return (await transformWithOxc(await readFile(file, 'utf8'), file)).code;
}
