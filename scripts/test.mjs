/** Checks types, format and lint, and runs every test. Further arguments choose tests: `npm test -- Poll`. */
import { spawnSync } from 'node:child_process';
import { join } from 'node:path';
import { findChromium } from './chromium.mjs';
import { installDebianPackages } from './debianPackages.mjs';
import { fail, installPackages, root } from './install.mjs';

installPackages();
const chromium = findChromium() ?? installChromium();

// `.ci/run` names the file, and has a test that fails tried once more.
const runTests = process.env.UNSTEADY ? ['tsx', 'scripts/runTests.ts'] : ['vitest', 'run'];
const checks = [
  ['types of the mobile client', 'tsc', '-p', 'tsconfig.json'],
  ['types of the browser client', 'tsc', '-p', 'tsconfig.advanced.json'],
  ['types of the embedding scripts', 'tsc', '-p', 'tsconfig.embedding.json'],
  ['types of the tools', 'tsc', '-p', 'tsconfig.node.json'],
  ['format and lint', 'biome', 'ci', '--error-on-warnings', '.'],
  ['tests', ...runTests, ...process.argv.slice(2)],
];
const failed = checks.filter(([title, ...command]) => !succeeds(title, command));
if (failed.length > 0) fail(`Failed: ${failed.map(([title]) => title).join(', ')}.`);

function succeeds(title, [command, ...args]) {
  console.log(`\n> ${title}`);
  const { status } = spawnSync(join(root, 'node_modules', '.bin', command), args, {
    cwd: root,
    stdio: 'inherit',
    shell: process.platform === 'win32',
    env: { ...process.env, CHROMIUM: chromium, VITE_CONFIG_NATIVE_IGNORE_WARNING: 'true' },
  });
  return status === 0;
}

/** The tests run in a real browser. */
function installChromium() {
  if (!installDebianPackages(['chromium', 'chromium-headless-shell'])) installDebianPackages(['chromium']);
  return (
    findChromium() ??
    fail('The tests need Chromium: install it (on Debian: apt-get install chromium), or name it in CHROMIUM.')
  );
}
