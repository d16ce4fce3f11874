import { readFile } from 'node:fs/promises';
import { connect } from 'node:net';
import { join } from 'node:path';
import { CAPABILITIES, type Driver } from './Driver';
import type { Display } from './display';
import type { Programs } from './Programs';
import { waitFor } from './waitFor';

/** Firefox plays H.264 with the system's decoder, which the second package brings along under every release. */
export const FIREFOX_PACKAGES = ['firefox-esr', 'gstreamer1.0-libav', 'fonts-dejavu-core'];

const PREFERENCES = {
  'marionette.port': 0, // a free one, which it then writes into the profile
  'toolkit.legacyUserProfileCustomizations.stylesheets': true,
};

/** The tool bar would keep the window wider than a phone. */
const NARROW_BARS = ':root { min-width: 0 !important; } #navigator-toolbox { display: none; }';

/** Debian has no driver for Firefox, but Firefox takes the same commands itself, by its protocol Marionette. */
export async function startFirefox(programs: Programs, display: Display): Promise<Driver> {
  const profile = programs.home;
  const lines = Object.entries(PREFERENCES).map(([name, value]) => `user_pref("${name}", ${value});\n`);
  await programs.write('user.js', lines.join(''));
  await programs.write('chrome/userChrome.css', NARROW_BARS);
  programs.start(['firefox-esr', '--no-remote', '--marionette', '--profile', profile], {
    DISPLAY: display.name,
  });
  const port = await waitFor('Firefox', () => readFile(join(profile, 'MarionetteActivePort'), 'utf8'));

  const ask = connectToMarionette(Number(port));
  await ask('WebDriver:NewSession', CAPABILITIES);
  return {
    send: async <Result>(command: string, fields = {}) =>
      (await ask(`WebDriver:${command}`, { full: false, ...fields })).value as Result,
  };
}

type Answer = [kind: 1, id: number, error: { message: string } | null, result: { value?: unknown }];

/** Each message is its length in bytes, a colon, and JSON. */
function connectToMarionette(port: number) {
  const socket = connect(port, '127.0.0.1');
  const waiting = new Map<number, (answer: Answer) => void>();
  let unread = Buffer.alloc(0);
  socket.on('data', (bytes) => {
    unread = Buffer.concat([unread, bytes]);
    for (let start = unread.indexOf(':') + 1; start > 0; start = unread.indexOf(':') + 1) {
      const end = start + Number(unread.subarray(0, start - 1).toString());
      if (unread.length < end) return;
      const answer: Answer = JSON.parse(unread.subarray(start, end).toString());
      unread = unread.subarray(end);
      waiting.get(answer[1])?.(answer);
    }
  });
  const giveUp = () => {
    for (const [id, tell] of waiting) tell([1, id, { message: 'Firefox has ended.' }, {}]);
  };
  socket.on('error', giveUp).on('close', giveUp);

  let lastId = 0;
  return async (command: string, fields: object) => {
    const id = ++lastId;
    const message = JSON.stringify([0, id, command, fields]);
    socket.write(`${Buffer.byteLength(message)}:${message}`, (error) => error && giveUp());
    const [, , error, result] = await new Promise<Answer>((resolve) => waiting.set(id, resolve));
    waiting.delete(id);
    if (error) throw new Error(error.message);
    return result;
  };
}
