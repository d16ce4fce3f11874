import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Readable, Writable } from 'node:stream';
import { findChromium } from '../scripts/chromium.mjs';

const FLAGS = [
  '--headless',
  '--remote-debugging-pipe',
  '--no-first-run',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-extensions',
  '--disable-sync',
  ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
];

type Answer = { id?: number; result?: unknown; error?: { message: string } };

/**
 * A browser that is told what to do and otherwise left alone. Playwright has every request and every message of a
 * socket copied to it, which costs a quarter of the processor time that is to be measured.
 */
export class Chromium {
  readonly #process: ChildProcess;
  readonly #profile: string;
  readonly #waiting = new Map<number | undefined, (answer: Answer) => void>();
  #lastId = 0;

  /** @param profile a folder that an earlier browser has filled; it is removed at the end */
  static async start(profile?: string): Promise<Chromium> {
    return new Chromium(profile ?? (await mkdtemp(join(tmpdir(), 'bench-'))));
  }

  private constructor(profile: string) {
    this.#profile = profile;
    this.#process = spawn(findChromium() ?? 'chromium', [...FLAGS, `--user-data-dir=${profile}`], {
      stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'],
    });
    let unread = '';
    (this.#process.stdio[4] as Readable).setEncoding('utf8').on('data', (text: string) => {
      const messages = (unread + text).split('\0');
      unread = messages.pop() ?? '';
      for (const answer of messages.map((message): Answer => JSON.parse(message)))
        this.#waiting.get(answer.id)?.(answer);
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

  async close(): Promise<void> {
    const ended = once(this.#process, 'close');
    void this.send('Browser.close');
    await ended;
    await rm(this.#profile, { recursive: true, force: true, maxRetries: 5 });
  }
}
