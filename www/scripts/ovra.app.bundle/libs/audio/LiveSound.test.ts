/*
 * Runs LiveSound against a demo recorder and checks that its stream survives changes, losses and
 * refusals of connections. listen prepares the tone and gathers samples, jumps and reports in
 * arrays that the tests poll while sound comes in. Nothing connects until open is called, so a
 * test can first set how the recorder answers.
 */
import { expect, onTestFinished, test } from 'vitest';
import { findClick } from '../../../../../demo/sound/steadyTone';
import { resultsOf } from '../../../../../test/browser/answerOf';
import { startDemo } from '../../../../../test/browser/demo';
import * as KZWEB2 from '../../../api-v2';
import type { ConnectionReport } from './AudioEngine';
import { LiveSound } from './LiveSound';

const { urls } = KZWEB2;

/** Listens to the steady tone of the test room, so many times as fast as usual. */
async function listen(speed = 1) {
  const demo = await startDemo({ recorders: ['testRoom'] });
  await demo.setSoundClock(speed);
  const service = new KZWEB2.Service(demo.url);
  service.ignoreXss = true;
  const [[server]] = await resultsOf<[KZWEB2.Server[]]>((done) => service.getServers(done));
  if (!server) throw new Error('There is no recorder.');
  // The rate grows with the clock, so a connection reaches its limit of bytes sooner: 1024 * 1024
  // bytes are 524288 samples, which last about 65 seconds at 8000 a second, but little more than 3
  // at 160000.
  const rate = 8000 * speed;
  const device = new KZWEB2.AudioDevice(server, 1, 'Tone', true, true, false, undefined, rate);

  const heard: number[] = [];
  const jumps: number[] = [];
  const reports: ConnectionReport[] = [];
  const onSamples = (samples: Float32Array, isJump: boolean) => {
    // Noted before the samples are added, so it is the index of the first one after the jump.
    if (isJump) jumps.push(heard.length);
    for (const sample of samples) heard.push(sample);
  };
  const open = () => {
    const sound = new LiveSound(device, onSamples, (report) => reports.push(report));
    onTestFinished(() => sound.stop());
    return sound;
  };
  const countRequests = async () =>
    (await demo.requests(urls.audio)).filter(({ query }) => query.some(([name]) => name === 'a')).length;
  return { demo, rate, heard, jumps, reports, open, countRequests };
}

test('connections take turns, and nothing is heard of it', async () => {
  const { demo, rate, heard, jumps, open, countRequests } = await listen(20);
  const sound = open();
  // A page that is too busy for so quick a sound misses some of it now and then, and says so.
  const countUnheard = async () => (await countRequests()) - jumps.length;
  await expect.poll(countUnheard).toBeGreaterThanOrEqual(2);
  // One more second of the tone gives the latest connection time to take over before the sound is
  // examined.
  const length = heard.length + rate;
  await expect.poll(() => heard.length).toBeGreaterThan(length);
  // Only what follows the last reported jump has to be one unbroken tone.
  expect(findClick(heard.slice(jumps.at(-1)), rate).departure).toBeLessThan(0.001);
  // The current connection and the next one, never a third.
  expect(await demo.openSounds()).toBeLessThanOrEqual(2);
  sound.stop();
  await expect.poll(() => demo.openSounds()).toBe(0);
});

test.each(['end', 'cut'] as const)('after the connection was lost (%s), sound comes back', async (fault) => {
  const { demo, heard, reports, open, countRequests } = await listen();
  open();
  await expect.poll(() => heard.length).toBeGreaterThan(0);
  await demo.disturbSound(fault);
  await expect.poll(countRequests).toBe(2);
  // Taken when the second request has been made, so that growth from here on comes from the new
  // connection.
  const { length } = heard;
  await expect.poll(() => heard.length).toBeGreaterThan(length);
  expect(reports).not.toContain('failing');
});

test('a microphone that gives no sound is asked again and again, but not at once, and its owner hears of it once', async () => {
  const { demo, heard, reports, open, countRequests } = await listen();
  await demo.answer({ path: urls.audio, action: 'listen' }, { body: { success: false } });
  const start = performance.now();
  open();
  await expect.poll(countRequests).toBeGreaterThanOrEqual(3);
  // Three requests have two pauses between them, which must add up to this.
  expect(performance.now() - start).toBeGreaterThan(2900);
  expect(reports).toEqual(['failing']);
  expect(heard).toEqual([]);

  await demo.release(urls.audio);
  const asked = await countRequests();
  window.dispatchEvent(new Event('online'));
  // The second report needs real sound: LiveSound counts a connection as working once it has
  // brought 30 milliseconds, here 240 samples.
  await expect.poll(() => reports).toEqual(['failing', 'sounding']);
  // The event brings the next attempt forward, and that single one has to be enough.
  expect(await countRequests()).toBe(asked + 1);
});
