import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync, statSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

export const root = join(dirname(fileURLToPath(import.meta.url)), '..');

/** What npm notes of the packages that it has put in place. */
const installed = join(root, 'node_modules', '.package-lock.json');

/** Puts the packages in place that the lock file names, where they are missing or older than the file. */
export function installPackages() {
  // What the shell has set for other projects would leave out packages, and make another application.
  delete process.env.NODE_ENV;
  const required = JSON.parse(readFileSync(join(root, 'package.json'), 'utf8')).engines.node;
  const [major, minor] = process.versions.node.split('.').map(Number);
  const isFit = (major === 20 && minor >= 19) || (major === 22 && minor >= 12) || major > 22;
  if (!isFit) fail(`Node.js ${required} is needed; this is ${process.versions.node}.`);
  const isNew = !existsSync(installed);
  if (!isNew && statSync(join(root, 'package-lock.json')).mtimeMs <= statSync(installed).mtimeMs) return;
  console.log('Installing packages ...');
  // `ci` takes exactly what the lock file says; `install` leaves in place what is already right. It would write the file anew, too,
  // as each version of npm does in its own way.
  const command = isNew ? ['ci'] : ['install', '--no-save'];
  const { status } = spawnSync('npm', [...command, '--no-audit', '--no-fund', '--loglevel=error'], {
    cwd: root,
    stdio: 'inherit',
    shell: process.platform === 'win32',
  });
  if (status !== 0) fail('The packages could not be installed. See the lines above.');
}

/**
 * The script behind a command of an installed package, such as "vite". Node.js runs it without a shell, so that folders may have
 * blanks in their names on Windows, too.
 */
export function commandOf(name) {
  const { packages } = JSON.parse(readFileSync(installed, 'utf8'));
  const [folder, { bin }] =
    Object.entries(packages).find(([, { bin }]) => bin?.[name]) ??
    fail(`No package has "${name}": remove node_modules, and try again.`);
  return join(root, folder, bin[name]);
}

export function fail(message) {
  console.error(message);
  process.exit(1);
}
