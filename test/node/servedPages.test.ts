import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { readFileSync } from 'node:fs';
import { createInterface } from 'node:readline';
import { chromium } from 'playwright';
import { expect, onTestFinished, test } from 'vitest';
import { findChromium } from '../../scripts/chromium.mjs';

/** Starts what `npm start` starts, for other devices as well, and gives the addresses that it prints: first that of the client. */
async function start(): Promise<string[]> {
  const { WEB_SERVICE: _, ...env } = process.env;
  const server = spawn(process.execPath, ['scripts/run.mjs', 'tsx', 'scripts/start.ts'], {
    env: { ...env, HOST: '0.0.0.0', PORT: '0', NODE_ENV: 'production' },
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  const ended = once(server, 'exit');
  onTestFinished(async () => {
    server.kill();
    await ended;
  });
  const addresses: string[] = [];
  for await (const line of createInterface(server.stdout)) {
    addresses.push(...(line.match(/http:\S+/g) ?? []));
    if (line.startsWith('Ctrl-C')) return addresses;
  }
  throw new Error('"npm start" has ended by itself.');
}

/** What a page shows: that of the application has it in an element of its own, beside the fake phone. */
const READ_PAGE = "(document.querySelector('#ovra-app') ?? document.body).innerText.trim()";

test('every page that "npm start" prints or the README names shows something, without an error', async () => {
  const printed = await start();
  const named = Array.from(
    readFileSync('README.md', 'utf8').matchAll(/^\| `(\/\S*)`/gm),
    ([, path = '']) => path,
  );
  expect(named).toContain('/renderer.html');

  const browser = await chromium.launch({ executablePath: findChromium() });
  onTestFinished(() => browser.close());
  const visit = async (address: string) => {
    const page = await browser.newPage();
    const errors: string[] = [];
    page.on('pageerror', ({ stack, message }) => errors.push(stack ?? message));
    await page.goto(address, { timeout: 0 });
    const isDone = async () => errors.length > 0 || (await page.evaluate(READ_PAGE)) !== '';
    await expect.poll(isDone, { message: `${address} shows something`, timeout: 180_000 }).toBe(true);
    expect(errors, address).toEqual([]);
    await page.close();
  };
  const [client = '', ...others] = [...printed, ...named.map((path) => new URL(path, printed[0]).href)];
  await visit(client); // the others share much of what is made for it
  await Promise.all(others.map(visit));
}, 600_000);
