import { randomUUID } from 'node:crypto';
import type { Page } from 'playwright';
import { vi } from 'vitest';
import { bundleScript } from '../bundleScript';
import { makeWitness } from '../witness';
import { clickByTaps, TOUCH_SCREEN } from './hands';
import type { ServedBuild } from './serveBuild';
import { title } from './user';

/** Runs in each page before the application. */
const inside = bundleScript('test/inside/device.ts');

/** In milliseconds. What the application may take to ask for notifications, or to hand out a file. */
const PATIENCE = { timeout: 30_000 };

/** Lets a step that was held go on. A request fails instead when its connection has not survived. */
export type Release = (isConnectionAlive: boolean) => void;

export type Traits = {
  /** Android, unless told otherwise. */
  platform?: 'Android' | 'iOS';
  /** Where it is, such as "Asia/Kathmandu"; in the time zone of this machine unless told otherwise. */
  timezoneId?: string;
  /** The phone whose system backup this one was set up from: it has that one's local storage, and nothing else of it. */
  copyOf?: Device;
  /** Whether pages and dialogs glide. Unless told otherwise, its user has asked for less motion. */
  hasMotion?: true;
};

/**
 * A phone with storage of its own, on which the built application runs. Whatever the application has to
 * wait for is a step, such as "POST /login.web 2" for its second log-in, and any step can be held.
 */
export class Device {
  /** Since `beginJourney`, in their order. */
  steps: string[] = [];
  /** What the application has thrown and not caught, and what the witness has against its pictures. */
  readonly crashes: string[] = [];
  /** By what the push network knows the phone. */
  readonly pushToken = randomUUID();
  #hold: { step: string; onHeld(release: Release): void } | undefined;
  /** Each step asks here for leave, which a busy machine may take seconds to give. So this begins with a journey. */
  #watching: Promise<unknown> | undefined;

  private constructor(
    readonly page: Page,
    readonly address: string,
  ) {}

  static async start({ browser, address }: ServedBuild, traits: Traits = {}): Promise<Device> {
    const { platform = 'Android', timezoneId, copyOf, hasMotion } = traits;
    const page = await browser.newPage({
      timezoneId,
      storageState: await copyOf?.page.context().storageState(),
      ...TOUCH_SCREEN,
      viewport: { width: 390, height: 844 },
      locale: 'en-US',
      ignoreHTTPSErrors: true,
      reducedMotion: hasMotion ? 'no-preference' : 'reduce',
    });
    clickByTaps(page);
    const device = new Device(page, address);
    const phoneTraits = JSON.stringify({ platform, pushToken: device.pushToken });
    await page.addInitScript(`window.phoneTraits = ${phoneTraits}; ${await inside}`);
    await page.addInitScript(await makeWitness());
    page.on('pageerror', (error) => device.crashes.push(error.stack ?? error.message));
    await device.load();
    return device;
  }

  async beginJourney(): Promise<void> {
    this.#watching ??= this.page.exposeFunction('reachStep', (name: string) => this.#reach(name));
    await this.#watching;
    await this.page.evaluate('device.answered.clear()');
    this.steps = [];
    this.#hold = undefined;
  }

  /** The addresses, without their queries, that have answered well since the page was loaded or a journey began. */
  getAnswered(): Promise<string[]> {
    return this.page.evaluate('[...device.answered]');
  }

  /** @param onHeld hears when the application has come to the step, which then waits to be released */
  hold(step: string, onHeld: (release: Release) => void): void {
    this.#hold = { step, onHeld };
  }

  async load(): Promise<void> {
    await this.page.goto(this.address, { waitUntil: 'commit' });
  }

  /** Starts without any stored document, and waits for the welcome, and until the user has allowed notifications. */
  async loadAfresh(): Promise<void> {
    this.#hold = undefined;
    await this.page.evaluate('sessionStorage.isToBeWiped = true');
    await this.load();
    await title(this.page, 'Get Started').waitFor();
    await vi.waitUntil(() => this.page.evaluate("device.phone.push.permission === 'given'"), PATIENCE);
  }

  /** From now on, a start finds nothing but what the application has left. */
  async leaveUntouched(): Promise<void> {
    await this.page.evaluate("window.name = 'untouched'");
  }

  countSecrets(): Promise<number> {
    return this.page.evaluate('device.countSecrets()');
  }

  async announce(event: 'pause' | 'resume' | 'backbutton'): Promise<void> {
    await this.page.evaluate(`document.dispatchEvent(new Event('${event}'))`);
  }

  /**
   * The application's own files stay within reach, as they do on a phone.
   * @param isTold whether the application hears of it
   */
  async setOnline(isOnline: boolean, isTold = true): Promise<void> {
    await this.page.evaluate(`device.setOnline(${isOnline}, ${isTold})`);
  }

  /** Without a gap, and without an event: only the shell's record tells it, as on an iPhone. */
  async changeNetwork(type: 'wifi' | '4g'): Promise<void> {
    await this.page.evaluate(`device.phone.shell.connection = { type: '${type}' }`);
  }

  /** Waits until the application has stopped asking. */
  async runOutOfRequests(): Promise<void> {
    await this.page.evaluate('device.runOutOfRequests()');
  }

  /** Puts it aside, and waits until nobody is asked any more. */
  async sleep(): Promise<void> {
    await this.page.evaluate('device.sleep()');
  }

  /** Hands a file to the application. */
  async open(content: string): Promise<void> {
    await this.page.evaluate(`handleOpenContent('${Buffer.from(content).toString('base64')}')`);
  }

  /** Takes the file that was shared first, by the name that its receiver reads. */
  takeShared(): Promise<{ name: string; message: string; content: Buffer }> {
    const take = 'device.takeShared()';
    return vi.waitFor(async () => {
      const file = await this.page.evaluate<Record<'name' | 'message' | 'content', string> | undefined>(take);
      if (!file) throw new Error('Nothing was shared.');
      return { ...file, content: Buffer.from(file.content, 'base64') };
    }, PATIENCE);
  }

  /** The user taps a notification, in the very form in which the push network has sent it. */
  async tapNotification(notification: object): Promise<void> {
    await this.page.evaluate(`device.phone.push.notify(${JSON.stringify(notification)})`);
  }

  /** Everything that the application has stored, in no matter which storage. */
  readStorages(): Promise<unknown[]> {
    return this.page.evaluate('device.readStorages()');
  }

  readDocuments<Documents>(...keys: string[]): Promise<Documents> {
    return this.page.evaluate(`device.readDocuments(${JSON.stringify(keys)})`);
  }

  async #reach(name: string): Promise<boolean> {
    const earlier = this.steps.filter((step) => step.replace(/ \d+$/, '') === name);
    const step = `${name} ${earlier.length + 1}`;
    this.steps.push(step);
    const hold = this.#hold;
    return hold?.step === step ? new Promise((release) => hold.onHeld(release)) : true;
  }
}
