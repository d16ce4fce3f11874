/*
 * Runs the shell lines of the README on a freshly encrypted backup, so that they cannot fall
 * behind encryptExportData unnoticed.
 */
import { spawnSync } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { encryptExportData } from '../../www/scripts/ovra.app.bundle/utils/backup/encryption';

const PASSPHRASE = `pä "ss" \\&1`;
/**
 * `half` is one half of a surrogate pair, which UTF-8 cannot hold; JSON.stringify writes it as an
 * escape, so it survives.
 */
const BACKUP = { 'Tür 1': 'Ворота 🚪', half: '\ud83d', line: 'a\r\nb' };

/**
 * Only a program that cannot be started sets `error`; a failing exit code still counts as
 * installed.
 */
const isInstalled = (program: string) => !spawnSync(program, ['--version']).error;

test('an encrypted backup opens by the lines in the README', async ({ onTestFinished, skip }) => {
  if (!['openssl', 'iconv'].every(isInstalled)) skip('This machine lacks openssl or iconv.');
  // Without a matching block the shell runs nothing, and JSON.parse fails on the empty output.
  const [, lines = ''] = /```sh\n([^`]*openssl[^`]*)```/.exec(readFileSync('README.md', 'utf8')) ?? [];
  const folder = mkdtempSync(join(tmpdir(), 'backup-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  writeFileSync(join(folder, 'backup.vura'), await encryptExportData(JSON.stringify(BACKUP), PASSPHRASE));

  const { stdout, stderr } = spawnSync('sh', ['-c', lines], {
    cwd: folder,
    env: { ...process.env, PASSPHRASE },
    encoding: 'utf8',
  });
  expect(stderr).toBe('');
  expect(JSON.parse(stdout)).toEqual(BACKUP);
});
