/*
 * Lays an empty file where an installed Chrome would be, below a temporary folder, and expects the
 * search to return its path.
 */
import { chmod, mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { findChromium } from './chromium.mjs';

test.each([
  {
    platform: 'darwin',
    setting: 'HOME',
    chrome: 'Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  },
  { platform: 'win32', setting: 'ProgramFiles', chrome: 'Google/Chrome/Application/chrome.exe' },
  { platform: 'win32', setting: 'LocalAppData', chrome: 'Google/Chrome/Application/chrome.exe' },
] as const)('Chrome is found on $platform below $setting', async ({ platform, setting, chrome }) => {
  const folder = await mkdtemp(join(tmpdir(), 'chrome-'));
  onTestFinished(() => rm(folder, { recursive: true }));
  onTestFinished(() => void vi.unstubAllEnvs());
  // An empty CHROMIUM counts as unset, and an empty PATH hides browsers installed on this machine,
  // so the search goes on to the platform's own places.
  for (const [name, value] of Object.entries({ CHROMIUM: '', PATH: '', [setting]: folder }))
    vi.stubEnv(name, value);
  const file = join(folder, chrome);
  await mkdir(dirname(file), { recursive: true });
  await writeFile(file, '');
  // Without the right to execute, the search would pass over the file.
  await chmod(file, 0o755);

  expect(findChromium(platform)).toBe(file);
});
