import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync, statSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

export const root = join(dirname(fileURLToPath(import.meta.url)), '..');

/** Puts the packages in place that the lock file names, where they are missing or older than the file. */
export function installPackages() {
  const required = JSON.parse(readFileSync(join(root, 'package.json'), 'utf8')).engines.node;
  const [major, minor] = process.versions.node.split('.').map(Number);
  const isFit = (major === 20 && minor >= 19) || (major === 22 && minor >= 12) || major > 22;
  if (!isFit) fail(`Node.js ${required} is needed; this is ${process.versions.node}.`);
  const installed = join(root, 'node_modules', '.package-lock.json');
  const isNew = !existsSync(installed);
  if (!isNew && statSync(join(root, 'package-lock.json')).mtimeMs <= statSync(installed).mtimeMs) return;
  console.log('Installing packages ...');
  // `ci` takes exactly what the lock file says; `install` leaves in place what is already right.
  const { status } = spawnSync(
    'npm',
    [isNew ? 'ci' : 'install', '--no-audit', '--no-fund', '--loglevel=error'],
    {
      cwd: root,
      stdio: 'inherit',
      shell: process.platform === 'win32',
    },
  );
  if (status !== 0) fail('The packages could not be installed. See the lines above.');
}

export function fail(message) {
  console.error(message);
  process.exit(1);
}
