import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome'];

/** The browser that tests run in: named by the setting CHROMIUM, else the first one on the PATH. */
export function findChromium() {
  return process.env.CHROMIUM || find(NAMES);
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
