import { EventEmitter } from 'node:events';
import type { Chromium } from './Chromium';

type Screen = { width: number; height: number };

/** One tab of a browser that is left alone. It emits the events of the DevTools protocol. */
export class Tab extends EventEmitter {
  private constructor(
    readonly browser: Chromium,
    readonly session: string,
  ) {
    super();
    browser.events.on(session, (event: string, params: object) => this.emit(event, params));
  }

  /** Opens an empty one; without a screen, it fills the browser's window. */
  static async open(browser: Chromium, screen?: Screen): Promise<Tab> {
    const target = await browser.send<object>('Target.createTarget', { url: 'about:blank' });
    const { sessionId } = await browser.send<{ sessionId: string }>('Target.attachToTarget', {
      ...target,
      flatten: true,
    });
    const tab = new Tab(browser, sessionId);
    if (screen)
      await tab.send('Emulation.setDeviceMetricsOverride', {
        ...screen,
        deviceScaleFactor: 1,
        mobile: false,
      });
    return tab;
  }

  /** A command of the DevTools protocol. */
  send<Result>(method: string, params?: object): Promise<Result> {
    return this.browser.send(method, params, this.session);
  }

  async goto(url: string): Promise<void> {
    await this.send('Page.navigate', { url });
  }

  async evaluate<Result>(expression: string): Promise<Result> {
    type Evaluated = { result: { value: Result; description?: string }; exceptionDetails?: object };
    const question = { expression, awaitPromise: true, returnByValue: true };
    const { result, exceptionDetails } = await this.send<Evaluated>('Runtime.evaluate', question);
    if (exceptionDetails) throw new Error(result.description);
    return result.value;
  }
}
