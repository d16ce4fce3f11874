/**
 * Runs Vitest with the given arguments. What fails in a file is tried once more by itself, after all others. What passes then is
 * unsteady: it lets the run pass, and is noted in the file that `UNSTEADY` names.
 */
import { spawnSync } from 'node:child_process';
import { appendFileSync, existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { commandOf } from './install.mjs';
import type { Failure, Outcome } from './noteFailures';

/** In how many files something may fail by accident. More would take long. */
const MOST = 10;

const REPORTERS = ['--reporter=default', '--reporter=./scripts/noteFailures.ts'];

const given = process.argv.slice(2);
const options = given.filter((arg) => arg.startsWith('-')); // the others choose files

function succeeds(args: readonly string[], env = {}): boolean {
  const { status } = spawnSync(process.execPath, [commandOf('vitest'), 'run', ...args], {
    stdio: 'inherit',
    env: { ...process.env, ...env },
  });
  return status === 0;
}

/** What has failed; nothing at all is known of it when Vitest itself did. */
function runAll(args: readonly string[]): Outcome | undefined {
  const folder = mkdtempSync(join(tmpdir(), 'tests-'));
  const file = join(folder, 'outcome.json');
  const isPassed = succeeds([...args, ...REPORTERS], { OUTCOME: file });
  const outcome: Outcome | undefined = existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : undefined;
  rmSync(folder, { recursive: true });
  if (isPassed) return { failures: [], left: [] };
  return outcome && outcome.failures.length + outcome.left.length > 0 ? outcome : undefined;
}

function note(unsteady: string): void {
  if (process.env.UNSTEADY) appendFileSync(process.env.UNSTEADY, `Unsteady: ${unsteady}\n`);
}

function isUnsteady({ title, args }: Failure): boolean {
  console.log(`\n> once more, by itself: ${title}`);
  if (!succeeds([...options, ...args])) return false;
  note(title);
  return true;
}

function isPassed(): boolean {
  const first = runAll(given);
  if (!first) return false;
  const failures = [...first.failures];
  if (first.left.length > 0) {
    const rest = runAll([...options, ...first.left]);
    if (!rest || rest.left.length > 0) return false;
    note(`the browser, which left ${first.left.length} test files`);
    failures.push(...rest.failures);
  }
  if (failures.length > MOST) return false;
  const steady = failures.filter((failure) => !isUnsteady(failure));
  for (const { title } of steady) console.error(`Failed twice: ${title}`);
  return steady.length === 0;
}

process.exit(isPassed() ? 0 : 1);
