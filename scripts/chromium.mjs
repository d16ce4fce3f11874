import { accessSync, constants } from 'node:fs';
import { homedir } from 'node:os';
import { delimiter, join } from 'node:path';

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome'];

/**
 * Where Chrome lies on systems that put it on no PATH: for everybody, or for one user.
 * @type {Readonly<Record<string, () => string[]>>}
 */
const PLACES = {
  darwin: () =>
    ['/', homedir()].map((home) => join(home, 'Applications/Google Chrome.app/Contents/MacOS/Google Chrome')),
  win32: () =>
    ['ProgramFiles', 'ProgramFiles(x86)', 'LocalAppData'].map((folder) =>
      join(process.env[folder] ?? '', 'Google/Chrome/Application/chrome.exe'),
    ),
};

/** The browser that tests run in: named by the setting CHROMIUM, else the first one on the PATH, else an installed Chrome. */
export function findChromium(platform = process.platform) {
  return process.env.CHROMIUM || find(NAMES) || PLACES[platform]?.().find(isExecutable);
}

/** One without windows, where it is installed: it opens a page in half the time. What users do is tried in the other one. */
export function findChromiumShell() {
  return find(['chromium-headless-shell']) ?? findChromium();
}

function find(names) {
  const folders = (process.env.PATH ?? '').split(delimiter);
  return names.flatMap((name) => folders.map((folder) => join(folder, name))).find(isExecutable);
}

function isExecutable(file) {
  try {
    accessSync(file, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}
