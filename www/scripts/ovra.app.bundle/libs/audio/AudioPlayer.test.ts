/*
 * Plays a test tone through AudioPlaybackController and taps what comes out, to prove that live
 * sound returns after pauses, lost connections and calls. listenToTone sets this up and hands back
 * functions that wait for sound, for silence or for an output that stands still. These share one
 * store of tapped samples, and each wait uses up what it has looked at, so the order in which a
 * test calls them is part of what it proves.
 */
import { expect, onTestFinished, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { resultsOf } from '../../../../../test/browser/answerOf';
import { startDemo } from '../../../../../test/browser/demo';
import { playHabit } from '../../../../../test/browser/playHabit';
import { tapSound } from '../../../../../test/browser/tapSound';
import { beginCall, endCall, type Leaving, loseSoundToCalls } from '../../../../../test/inside/habits/sound';
import * as KZWEB2 from '../../../api-v2';
import { AudioPlaybackController } from './AudioPlaybackController';
import { AudioRequest, AudioRequestSource } from './AudioRequest';

/** Listens to a microphone that gives a tone for ever. */
async function listenToTone() {
  const tap = tapSound();
  tap.take(); // what was heard before
  const demo = await startDemo({ recorders: ['testRoom'] });
  await demo.setSoundPieces(333);
  const service = new KZWEB2.Service(demo.url);
  service.ignoreXss = true;
  const [[server]] = await resultsOf<[KZWEB2.Server[]]>((done) => service.getServers(done));
  if (!server) throw new Error('There is no recorder.');
  const tone = new KZWEB2.AudioDevice(server, 1, 'Tone', true, true, false, undefined, 8000);
  AudioPlaybackController.play(new AudioRequest(new AudioRequestSource(tone)));
  onTestFinished(() => AudioPlaybackController.stop());

  const heard: number[] = [];
  /** Waits for some sound, or for some silence, after what was waited for before, however short it was. */
  const expectSound = (expected: boolean) =>
    expect
      .poll(() => {
        for (const sample of tap.take()?.samples ?? []) heard.push(sample);
        // Judged in blocks of 1000: one sample other than zero makes a block sound, and only 1000
        // zeros make it silence. With 2500 samples, of which the first 1000 hold the tone and the
        // rest are zeros, a wait for silence drops the first block, succeeds with the second and
        // leaves 500 for the next wait.
        while (heard.length >= 1000) {
          if (heard.splice(0, 1000).some((sample) => sample !== 0) === expected) return true;
        }
        return false;
      })
      .toBe(true);

  const expectStandstill = async () => {
    // Silence would still arrive as samples of zero; here nothing may arrive at all.
    await expect.poll(() => tap.take()).toBeUndefined();
    // What is left of the tone from before would otherwise pass for sound that has come back.
    heard.length = 0;
  };

  // The tone has to be heard first, or a later silence would prove nothing.
  await expectSound(true);
  return { demo, expectSound, expectStandstill };
}

test('live sound comes back after every disturbance', async () => {
  const { demo, expectSound } = await listenToTone();
  await demo.pauseSound();
  await expectSound(false);
  await demo.resumeSound();
  await expectSound(true);
  await demo.disturbSound('cut');
  // Without this wait, the next one could be met by blocks from before the cut.
  await expectSound(false);
  await expectSound(true);
  AudioPlaybackController.pause('talking');
  AudioPlaybackController.pause('hidden');
  await expectSound(false);
  await expect.poll(() => demo.openSounds()).toBe(0); // talking may need the connection
  AudioPlaybackController.resume('talking');
  // Each reason to pause counts for itself: 'hidden' still holds when 'talking' has gone.
  expect(AudioPlaybackController.isActive()).toBe(false);
  AudioPlaybackController.resume('hidden');
  await expectSound(true);
  AudioPlaybackController.stop();
  await expectSound(false);
});

/**
 * While the audio context isn't running, AudioPlayerLock tries to resume it on such a gesture.
 */
const touch = () => userEvent.click(document.body);

test.each<{ how: string; leaving: Leaving; during?: () => Promise<void>; after?: () => Promise<void> }>([
  { how: 'by itself', leaving: 'running' },
  { how: 'as soon as the phone lets it', leaving: 'suspended' },
  { how: 'with the next touch, where the phone wants one', leaving: 'locked', after: touch },
  { how: 'also where a touch meanwhile has left its output dead', leaving: 'suspended', during: touch },
])('after a call, live sound comes back $how', async ({ leaving, during, after }) => {
  playHabit(loseSoundToCalls);
  const { expectSound, expectStandstill } = await listenToTone();
  await beginCall();
  await expectStandstill();
  // This touch falls within the call, the other one after its end.
  await during?.();
  endCall(leaving);
  await after?.();
  await expectSound(true);
});
