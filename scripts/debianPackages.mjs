import { spawnSync } from 'node:child_process';
import { fail } from './install.mjs';

/**
 * Installs those of the system's own packages that are missing, which only root may. Says whether all are there now.
 * @param {readonly string[]} names
 */
export function installDebianPackages(names) {
  const missing = names.filter((name) => !isInstalled(name));
  if (missing.length === 0) return true;
  if (process.getuid?.() !== 0 || spawnSync('apt-get', ['--version']).status !== 0) return false;
  console.log(`Installing ${missing.join(', ')} ...`);
  aptGet('update', '-q');
  aptGet('install', '-y', '-q', '--no-install-recommends', ...missing);
  return missing.every(isInstalled);
}

/**
 * Ends the program where they are missing and can't be installed.
 * @param {readonly string[]} names
 */
export function requireDebianPackages(names) {
  if (!installDebianPackages(names))
    fail(`This needs Debian, and as root: apt-get install ${names.join(' ')}`);
}

function isInstalled(name) {
  const { stdout } = spawnSync('dpkg-query', ['--status', name], { encoding: 'utf8' });
  return /^Status: .* installed$/m.test(stdout ?? '');
}

function aptGet(...args) {
  spawnSync('apt-get', args, {
    stdio: 'inherit',
    env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
  });
}
