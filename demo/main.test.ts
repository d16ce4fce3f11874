/*
 * Starts the demo as a process of its own, reads the address it prints, checks the list of
 * recorders there and ends it by signal.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { fileURLToPath } from 'node:url';
import { expect, onTestFinished, test } from 'vitest';

/** Windows has no signals: it ends the program by itself. */
const ENDED = process.platform === 'win32' ? [null, 'SIGINT'] : [0, null];

test('the demo web service runs by itself, with the recorders it is told, until Ctrl-C', async () => {
  const main = fileURLToPath(new URL('./main.ts', import.meta.url));
  const demo = spawn(process.execPath, ['--import', 'tsx', main, '--recorders', 'oldMill,campus:2'], {
    env: { ...process.env, PORT: '0' },
  });
  onTestFinished(() => void demo.kill());
  // The address is printed only once the service has started, so waiting for this first output
  // also keeps the request below from coming too early.
  const [printed] = await once(demo.stdout, 'data');
  const [url] = `${printed}`.match(/http:\S+/) ?? [];
  const reply = await fetch(`${url}serverlist.web`);
  expect(await reply.json()).toMatchObject({
    list: [{ name: 'Old Mill' }, { name: 'Campus' }, { name: 'Campus 2' }],
  });
  demo.kill('SIGINT');
  expect(await once(demo, 'exit')).toEqual(ENDED);
});
