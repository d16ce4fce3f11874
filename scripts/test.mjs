/** Checks types, format and lint, and runs every test. Further arguments choose tests: `npm test -- Poll`. */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { findChromium } from './chromium.mjs';
import { installDebianPackages } from './debianPackages.mjs';
import { commandOf, fail, installPackages, root } from './install.mjs';

installPackages();
const chromium = findChromium() ?? installChromium();

// `.ci/run` names the file, and has a test that fails tried once more.
const runTests = process.env.UNSTEADY ? ['tsx', 'scripts/runTests.ts'] : ['vitest', 'run'];
const checks = {
  'types of the mobile client': ['tsc', '-p', 'tsconfig.json'],
  'types of the browser client': ['tsc', '-p', 'tsconfig.advanced.json'],
  'types of the embedding scripts': ['tsc', '-p', 'tsconfig.embedding.json'],
  'types of the tools': ['tsc', '-p', 'tsconfig.node.json'],
  'functions that old browsers lack': ['tsx', 'scripts/browsers/check.ts'],
  'format and lint': ['biome', 'ci', '--error-on-warnings', '.'],
};

// The checks run side by side. The tests keep a machine busy by themselves.
const arePassed = await Promise.all(
  Object.entries(checks).map(([title, command]) => succeeds(title, command, 'pipe')),
);
const failed = Object.keys(checks).filter((_, index) => !arePassed[index]);
if (!(await succeeds('tests', [...runTests, ...process.argv.slice(2)], 'inherit'))) failed.push('tests');
if (failed.length > 0) fail(`Failed: ${failed.join(', ')}.`);

/** @param stdio `pipe` keeps what the command says until it has ended, so that no two are mixed up */
async function succeeds(title, [command, ...args], stdio) {
  if (stdio === 'inherit') console.log(`\n> ${title}`);
  const child = spawn(process.execPath, [commandOf(command), ...args], {
    cwd: root,
    stdio: ['inherit', stdio, stdio],
    env: { ...process.env, CHROMIUM: chromium, VITE_CONFIG_NATIVE_IGNORE_WARNING: 'true' },
  });
  let said = '';
  for (const stream of [child.stdout, child.stderr]) stream?.on('data', (part) => (said += part));
  const [status] = await once(child, 'close');
  if (stdio === 'pipe') console.log(`\n> ${title}\n${said}`);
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
