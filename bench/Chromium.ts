import { type ChildProcess, spawn } from 'node:child_process';
import { EventEmitter, once } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Readable, Writable } from 'node:stream';
import { sumBy } from 'es-toolkit';
import { findChromium } from '../scripts/chromium.mjs';
import type { Display } from '../test/node/engines/display';

const FLAGS = [
  '--remote-debugging-pipe',
  '--no-first-run',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-extensions',
  '--disable-sync',
  '--use-fake-device-for-media-stream',
  '--use-fake-ui-for-media-stream',
  ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
];

export const DESKTOP = { width: 1440, height: 900 };

/** A window without bars, of a desktop's size, which is put together as a headless one is. */
const WINDOW_FLAGS = [
  '--ozone-platform=x11',
  '--disable-gpu',
  '--kiosk',
  '--window-position=0,0',
  `--window-size=${DESKTOP.width},${DESKTOP.height}`,
];

type Options = {
  /** A folder that an earlier browser has filled; it is removed at the end. */
  profile?: string;
  /** Without one, it is headless. */
  display?: Display;
};

type Answer = { id: number; result?: unknown; error?: { message: string } };
type BrowserEvent = { id?: undefined; method: string; params: object; sessionId?: string };

/**
 * A browser that is told what to do and otherwise left alone. Playwright has every request and every message of a
 * socket copied to it, which costs a quarter of the processor time that is to be measured.
 */
export class Chromium {
  readonly #process: ChildProcess;
  readonly #profile: string;
  readonly #waiting = new Map<number, (answer: Answer) => void>();
  /** What happens in a page, under the name of its session. */
  readonly events = new EventEmitter();
  #lastId = 0;

  static async start({ profile, display }: Options = {}): Promise<Chromium> {
    return new Chromium(profile ?? (await mkdtemp(join(tmpdir(), 'bench-'))), display);
  }

  private constructor(profile: string, display?: Display) {
    this.#profile = profile;
    const flags = [...FLAGS, ...(display ? WINDOW_FLAGS : ['--headless']), `--user-data-dir=${profile}`];
    this.#process = spawn(findChromium() ?? 'chromium', flags, {
      env: { ...process.env, DISPLAY: display?.name },
      stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'],
    });
    let unread = '';
    (this.#process.stdio[4] as Readable).setEncoding('utf8').on('data', (text: string) => {
      // A long message comes in many parts, which are looked through only once.
      const messages = text.split('\0');
      messages[0] = unread + messages[0];
      unread = messages.pop() ?? '';
      for (const message of messages.map((text): Answer | BrowserEvent => JSON.parse(text))) {
        if (message.id !== undefined) this.#waiting.get(message.id)?.(message);
        else if (message.sessionId) this.events.emit(message.sessionId, message.method, message.params);
      }
    });
  }

  /** A command of the DevTools protocol: to the browser, or to the page of a session. */
  async send<Result>(method: string, params: object = {}, sessionId?: string): Promise<Result> {
    const id = ++this.#lastId;
    (this.#process.stdio[3] as Writable).write(`${JSON.stringify({ id, method, params, sessionId })}\0`);
    const { result, error } = await new Promise<Answer>((resolve) => this.#waiting.set(id, resolve));
    this.#waiting.delete(id);
    if (error) throw new Error(`${method}: ${error.message}`);
    return result as Result;
  }

  /** The seconds that all of its processes have taken so far. */
  async readProcessorTime(): Promise<number> {
    return sumBy(await this.listProcesses(), ({ cpuTime }) => cpuTime);
  }

  async listProcesses() {
    type Listed = { processInfo: { id: number; cpuTime: number }[] };
    return (await this.send<Listed>('SystemInfo.getProcessInfo')).processInfo;
  }

  async close(): Promise<void> {
    const ended = once(this.#process, 'close');
    void this.send('Browser.close');
    await ended;
    await rm(this.#profile, { recursive: true, force: true, maxRetries: 5 });
  }
}
