import { expect, onTestFinished, test, vi } from 'vitest';
import { measureLoudness } from '../../../../../scripts/sounds/measureLoudness';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { playSystemSound, SystemSounds } from './SystemSound';

test('the sounds are short, and equally loud', async () => {
  const context = new OfflineAudioContext(1, 1, 44_100);
  const loudness = await Promise.all(
    Object.keys(SystemSounds).map(async (name) => {
      const file = await (await fetch(`/www/sounds/${name}.mp3`)).arrayBuffer();
      const sound = await context.decodeAudioData(file);
      expect(sound.duration).toBeLessThan(1.5);
      return measureLoudness(sound.getChannelData(0), sound.sampleRate);
    }),
  );
  expect(Math.max(...loudness) - Math.min(...loudness)).toBeLessThan(1);
  expect(Math.min(...loudness)).toBeGreaterThan(-20);
});

test.each([
  { platform: 'Android', path: '/android_asset/www/sounds/cuckoo.mp3' },
  { platform: 'iOS', path: 'sounds/cuckoo.mp3' },
] as const)('on $platform, sounds overlap, and each player is released once', ({ platform, path }) => {
  const { filePlayers } = startFakePhone({ device: { platform } });
  playSystemSound('Cuckoo.wav');
  playSystemSound('Cuckoo.wav');
  expect(filePlayers).toMatchObject(Array(2).fill({ path, plays: 1, releases: 0 }));
  for (const { end } of [...filePlayers, ...filePlayers]) end();
  expect(filePlayers).toMatchObject(Array(2).fill({ plays: 1, releases: 1 }));
});

test('a browser plays the four sounds, and none that has another name', async () => {
  const root = document.head.appendChild(document.createElement('base'));
  root.href = '/www/';
  const play = vi.spyOn(HTMLMediaElement.prototype, 'play');
  onTestFinished(() => {
    root.remove();
    play.mockRestore();
  });
  for (const name of ['cuckoo', 'constructor', '', ...Object.values(SystemSounds)]) playSystemSound(name);
  await expect.poll(() => play.mock.results).toHaveLength(4);
  await Promise.all(play.mock.results.map(({ value }) => value)); // none of them has failed
});
