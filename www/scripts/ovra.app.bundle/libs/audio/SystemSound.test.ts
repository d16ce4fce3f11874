/*
 * Follows the alarm sounds from their files to the moment when a caller learns that they were
 * played. Some tests count the players of a fake phone and end them by hand; others let the
 * browser load, decode and start the sounds through the shared `audioOutput`. That output and the
 * maps behind `playSystemSound` live as long as the module, so a talk left open would reach into
 * the next test.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { measureLoudness } from '../../../../../scripts/sounds/measureLoudness';
import { systemSounds } from '../../../../../scripts/sounds/systemSounds';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { playHabit } from '../../../../../test/browser/playHabit';
import { stopTimers } from '../../../../../test/browser/stopTimers';
import { tapSound } from '../../../../../test/browser/tapSound';
import { beginCall, endCall, loseSoundToCalls } from '../../../../../test/inside/habits/sound';
import { audioOutput } from './audioOutput';
import { listenToLockedSounds } from './lockedSounds';
import { playSystemSound, SystemSounds } from './SystemSound';

test('each sound has its file, and each file is a sound that can be made anew', () => {
  const files = Object.keys(import.meta.glob('/www/sounds/*', { query: '?url' }));
  const names = Object.keys(SystemSounds);
  // Both sides are sorted because only the sets matter: a file without an entry fails here just as
  // an entry without its file.
  expect(files.sort()).toEqual(names.map((name) => `/www/sounds/${name}.mp3`).sort());
  expect(Object.keys(systemSounds).sort()).toEqual(names.sort());
});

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
  // Nobody talks, so the first call has left `heldBack` before the second one comes, and they
  // aren't merged into one player.
  expect(filePlayers).toMatchObject(Array(2).fill({ path, plays: 1, releases: 0 }));
  for (const { end } of [...filePlayers, ...filePlayers]) end('played');
  expect(filePlayers).toMatchObject(Array(2).fill({ plays: 1, releases: 1 }));
});

test('whoever the user talks to hears no alarm, but the user does, a few seconds later at most', () => {
  const { filePlayers } = startFakePhone();
  stopTimers();
  const finish = audioOutput.letTalk();
  const onHeard = [vi.fn(), vi.fn()];
  // The second alarm has the same path as the first, which still waits, so it only adds its
  // listener: one player then serves both.
  for (const hear of onHeard) playSystemSound('Cuckoo.wav', hear);
  vi.advanceTimersByTime(2000);
  expect(filePlayers).toHaveLength(0);
  finish();
  expect(filePlayers).toHaveLength(1);
  filePlayers[0]?.end('played');
  for (const hear of onHeard) expect(hear).toHaveBeenCalledTimes(1);

  onTestFinished(audioOutput.letTalk());
  playSystemSound('Cuckoo.wav');
  // The timer of the first alarm, with 3 of its 5 seconds left, fires in here too, but its `play`
  // runs only once. The second player belongs to the new alarm.
  vi.advanceTimersByTime(5000);
  expect(filePlayers).toHaveLength(2);
});

test('a browser plays every sound, and none that has another name, and then closes its output', async () => {
  const tap = tapSound();
  // The paths are relative, `sounds/chime.mp3` for instance, and `fetch` resolves them against
  // this.
  const root = document.head.appendChild(document.createElement('base'));
  root.href = '/www/';
  const start = vi.spyOn(AudioBufferSourceNode.prototype, 'start');
  onTestFinished(() => {
    root.remove();
    start.mockRestore();
  });
  const names = Object.values(SystemSounds);
  const heard: string[] = [];
  // `cuckoo` names a file and not a sound, and `constructor` would be found in a plain object,
  // though not in a `Map`.
  for (const name of ['cuckoo', 'constructor', '', ...names]) playSystemSound(name, () => heard.push(name));
  await expect.poll(() => start.mock.calls).toHaveLength(names.length);
  await expect.poll(() => tap.take()?.samples.some((sample) => sample !== 0)).toBe(true);
  await expect.poll(() => heard.sort()).toEqual(names.sort());
  // A hold counts for ten more seconds after its sound has ended. Then the context is suspended,
  // which reads as `stopped` once the permission was given.
  await expect.poll(() => audioOutput.getState()).toBe('stopped');
});

/** Milliseconds until the question for the permission has gone: it comes after half a second, and stays for ten. */
const QUESTION = 10_500;

test.each([
  { who: 'permits them at the last moment', passed: QUESTION, heard: 2 },
  { who: 'comes a minute later', passed: 60_000, heard: 0 },
])(
  'of sounds that a call has locked out, whoever $who hears $heard, each once',
  async ({ passed, heard }) => {
    const root = document.head.appendChild(document.createElement('base'));
    root.href = '/www/';
    const onLocked = vi.fn();
    const unlisten = listenToLockedSounds(onLocked);
    onTestFinished(() => {
      root.remove();
      unlisten();
      vi.restoreAllMocks();
    });
    playHabit(loseSoundToCalls);
    audioOutput.unlock();
    await beginCall();
    endCall('locked');
    const hold = vi.spyOn(audioOutput, 'hold');
    const start = vi.spyOn(AudioBufferSourceNode.prototype, 'start');
    const onHeard = vi.fn();
    stopTimers();
    for (const sound of ['Chime.wav', 'Chime.wav', 'Cuckoo.wav', 'Chime.wav'])
      playSystemSound(sound, onHeard);
    // Each sound calls `hold` twice, first through `unlock` without a sound, which is filtered out
    // here. The clock may move on only after the fourth, since the patience of a sound begins once
    // it has loaded.
    await expect.poll(() => hold.mock.calls.filter(([sound]) => sound)).toHaveLength(4);
    expect(onLocked).toHaveBeenCalledTimes(4);
    vi.advanceTimersByTime(passed);
    await userEvent.click(document.body);
    await expect.poll(() => audioOutput.getState()).not.toBe('locked');
    // While the output doesn't run, a new Chime gives up the one before it. Of three Chimes and a
    // Cuckoo, one of each is left, hence 2; after a minute these have been given up as well.
    expect(start).toHaveBeenCalledTimes(heard);
    await expect.poll(() => onHeard.mock.calls).toHaveLength(heard);
  },
);

test('an alarm during a call counts as heard only once it was, also where the phone then plays it to nobody first', async () => {
  const root = document.head.appendChild(document.createElement('base'));
  root.href = '/www/';
  const start = vi.spyOn(AudioBufferSourceNode.prototype, 'start');
  onTestFinished(() => {
    root.remove();
    start.mockRestore();
  });
  playHabit(loseSoundToCalls);
  audioOutput.unlock();
  await beginCall();
  const onHeard = vi.fn();
  playSystemSound('Chime.wav', onHeard);
  await userEvent.click(document.body);
  endCall('suspended');
  await expect.poll(() => start.mock.calls.length).toBe(1);
  expect(onHeard).not.toHaveBeenCalled();
  await expect.poll(() => onHeard.mock.calls.length).toBe(1);
  // The start that nobody heard was ended with its `onended` removed, so only the second one
  // reports.
  expect(start).toHaveBeenCalledTimes(2);
});
