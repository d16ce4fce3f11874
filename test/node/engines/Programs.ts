import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync } from 'node:fs';
import { mkdir, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';

/**
 * Runs its arguments, and ends its whole group of processes when its input closes. So nothing is left behind, even if
 * the process that has started it is killed.
 */
const KEEPER = '"$@" </dev/null & read -r _; kill -TERM 0';

const SETTINGS = {
  GDK_BACKEND: 'x11',
  // Without an address of the desktop's message bus, a browser would start one that outlives it.
  DBUS_SESSION_BUS_ADDRESS: 'disabled:',
  // All hosts but this machine lead to a port where nobody listens. WebDriver's own way to say so crashes WebKit.
  http_proxy: 'http://127.0.0.1:9',
  https_proxy: 'http://127.0.0.1:9',
  no_proxy: '127.0.0.1,localhost',
};

/** The programs that one browser needs, with a home folder of their own. */
export class Programs {
  readonly home = mkdtempSync(join(tmpdir(), 'browser-'));
  readonly #started: { keeper: ChildProcess; ended: Promise<unknown> }[] = [];

  /** Puts a file into the home folder. */
  async write(name: string, text: string): Promise<void> {
    const file = join(this.home, name);
    await mkdir(dirname(file), { recursive: true });
    await writeFile(file, text);
  }

  /** Gives a function that tells all that the program has written so far. */
  start(command: readonly string[], settings: Record<string, string> = {}): () => string {
    const keeper = spawn('sh', ['-c', KEEPER, 'sh', ...command], {
      detached: true,
      env: { ...process.env, HOME: this.home, ...SETTINGS, ...settings },
    });
    this.#started.unshift({ keeper, ended: once(keeper, 'close') });
    let output = '';
    for (const stream of [keeper.stdout, keeper.stderr]) {
      stream.setEncoding('utf8').on('data', (text: string) => {
        output += text;
      });
    }
    return () => output;
  }

  /** Ends them, the last one first. */
  async stop(): Promise<void> {
    for (const { keeper, ended } of this.#started.splice(0)) {
      keeper.stdin?.end();
      await ended;
    }
    await rm(this.home, { recursive: true, force: true, maxRetries: 5 });
  }
}
