import { readFile } from 'node:fs/promises';
import { transformWithOxc } from 'vite';

/** What has reached the sound output of a page. */
export type HeardSound = {
  /** Samples a second. */
  rate: number;
  /** When the first of them is heard, in milliseconds since 1970. */
  time: number;
  samples: Float32Array;
};

/** One of Playwright's, or of the benchmark's. */
type AnyPage = { evaluate<Value>(expression: string): Promise<Value> };

/** What `test/browser/` listens with, as a script that runs before a page's own. */
export async function readSoundTap(): Promise<string> {
  const file = 'test/browser/tapSound.ts';
  const { code } = await transformWithOxc(await readFile(file, 'utf8'), file);
  return `${code.replace('export ', '')} tapSound();`;
}

/** The samples are handed over as text, which is the fastest way out of a page. */
const TAKE = `(async () => {
  const heard = soundTap.take();
  if (!heard) return undefined;
  const reader = new FileReader();
  const isRead = new Promise((resolve) => { reader.onload = resolve; });
  reader.readAsDataURL(new Blob([heard.samples]));
  await isRead;
  return { ...heard, time: heard.time + performance.timeOrigin, samples: reader.result.split(',')[1] ?? '' };
})()`;

/** Everything since the last call, from a page that has begun with the script above. */
export async function takeSound(page: AnyPage): Promise<HeardSound | undefined> {
  const heard = await page.evaluate<(Omit<HeardSound, 'samples'> & { samples: string }) | undefined>(TAKE);
  if (!heard) return undefined;
  const bytes = new Uint8Array(Buffer.from(heard.samples, 'base64'));
  return { ...heard, samples: new Float32Array(bytes.buffer) };
}
