/*
 * Plays a search with a camera and a microphone in a real page, and checks when its sound is open
 * and whether it keeps up with the pictures. The microphone's sound carries a time code, so the
 * recorded time that is heard can be compared with the time last announced on the bus. One test
 * counts open sounds as speed, loading and mode change; the other measures the distance in
 * milliseconds through pauses, silence, a step and a cut.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { readTimeCode } from '../../../../../demo/sound/timeCode';
import { resultsOf } from '../../../../../test/browser/answerOf';
import { startSearching } from '../../../../../test/browser/startSearching';
import { tapSound } from '../../../../../test/browser/tapSound';
import * as KZWEB2 from '../../../api-v2';
import { publish, subscribe } from '../../core/bus';
import { playState, searchMode } from '../../core/types';
import { AudioController } from '../../sidebars/AudioController';
import { state } from '../../state/state';

const { urls } = KZWEB2;

new AudioController(); // lives as long as the page

/** A search that plays a camera, and the microphone whose sound tells its time. */
async function playWithSound() {
  const searching = await startSearching();
  const { demo, system, server, cameras, after, restAt } = searching;
  [system.audio] = await resultsOf<[KZWEB2.AudioDevice[]]>((callback) => server.getAudioDevices(callback));
  const microphones = system.audio.filter(({ name }) => name === 'Time');
  const recording = { start: +after(0), end: +after(600), flags: 1 };
  // The recordings have to be there before the search asks for them, and they cover the same 600
  // seconds as the search.
  for (const { id } of microphones) await demo.setRecordings(server.id, { microphone: id }, [recording]);
  publish('supportedAudioFormatsRetrieved', ['mp3']);
  publish('retrieveSearchMetadata', server, cameras.slice(0, 1), microphones, after(0), after(600), false);
  // Play is asked for only once the search rests at its start, and the helper returns only once a
  // sound is open, so the tests begin with one playing.
  await restAt(0);
  publish('changePlayState', playState.play);
  await expect.poll(() => demo.openSounds()).toBe(1);
  return searching;
}

/** Tells by how many milliseconds what is heard is apart from the time that is shown; infinitely in silence. */
function followDistance(): () => number {
  const tap = tapSound();
  const context = new AudioContext();
  const { play } = HTMLMediaElement.prototype;
  const tapped = new WeakSet<HTMLMediaElement>();
  // Taking over play() catches media elements however they are made, and routes their sound
  // through this context.
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockImplementation(function (this: HTMLMediaElement) {
    // An element can be given a source node only once, and a second attempt throws; hence the set,
    // as play() is called again after a pause. Without the connection to the destination the
    // element would fall silent.
    if (!tapped.has(this)) context.createMediaElementSource(this).connect(context.destination);
    tapped.add(this);
    return play.call(this);
  });
  const life = new AbortController();
  onTestFinished(() => {
    life.abort();
    vi.restoreAllMocks();
    return context.close();
  });
  // The time on the pictures, and when it was announced on the page's own clock; together they
  // tell what is shown at moments in between.
  let shown = { time: 0, at: 0 };
  const note = (time: Date) => {
    shown = { time: +time, at: performance.now() };
  };
  subscribe('searchTimeUpdated', note, life.signal);
  let distance = Number.POSITIVE_INFINITY;
  return () => {
    const heard = tap.take();
    if (!heard) return distance; // nothing new since the last look
    const { samples, rate, time: since } = heard;
    const place = Math.round(samples.length / 2);
    // The recorded time that belongs to the middle sample. If T was shown at 5000 and 9600 samples
    // at 48000 a second begin at 5100, the middle is heard at 5200, so T + 200 is expected.
    const time = shown.time + since + (1000 * place) / rate - shown.at;
    // Silence or noise without a readable code counts as infinitely far, so it can never pass for
    // being together.
    distance = Math.abs((readTimeCode(samples, rate, place, time) ?? Number.POSITIVE_INFINITY) - time);
    return distance;
  };
}

test('a search is heard only while its pictures move as fast as sound does', async () => {
  const { demo, last } = await playWithSound();
  const text = () => last('updatePlayStateDisplay')?.[0];
  // Slower, faster and backwards each have to close the sound, and the return to 100 has to open
  // it again before the next round.
  for (const [speed, shown] of [
    [50, '0.5x'],
    [400, '4x'],
    [-100, '-1x'],
  ] as const) {
    publish('changeSearchSpeed', speed);
    await expect.poll(text).toBe(shown);
    await expect.poll(() => demo.openSounds()).toBe(0);
    publish('changeSearchSpeed', 100);
    await expect.poll(() => demo.openSounds()).toBe(1);
  }

  const status = { status: 0, frames: { retrieved: 50, total: 100 } };
  // Half the frames and a speed of 0 make the search appear to be loading; releasing the speed is
  // enough to bring the sound back.
  await demo.answer(urls.searchStatus, { body: { success: true, status } });
  await demo.answer(urls.speed, { body: '0' });
  await expect.poll(text).toBe('Loading…');
  await expect.poll(() => demo.openSounds()).toBe(0);
  await demo.release(urls.speed);
  await expect.poll(() => demo.openSounds()).toBe(1);

  // Registered before the mode changes, so that the timeline comes back even when the expectation
  // below fails.
  onTestFinished(() => publish('searchModeChange', searchMode.timeline));
  publish('searchModeChange', searchMode.thumbnail);
  await expect.poll(() => demo.openSounds()).toBe(0);
});

test('what is heard of a search is what is seen, also after either has waited, leapt or broken off', async () => {
  // Has to come before the search plays, or the first play() and the first times would be missed.
  const getDistance = followDistance();
  const { demo, seen } = await playWithSound();
  // Being close once could be chance, so at least three more pictures have to pass before the
  // distance is taken again.
  const staysTogether = async () => {
    await expect.poll(getDistance).toBeLessThan(400);
    const { length } = seen;
    await expect.poll(() => seen.length).toBeGreaterThan(length + 2);
    expect(getDistance()).toBeLessThan(400);
  };
  await staysTogether();

  publish('changePlayState', playState.pause);
  await expect.poll(() => demo.openSounds()).toBe(0);
  // Holding back the sound while the search is paused makes the pictures start without it when
  // play is pressed.
  await demo.pauseSound();
  publish('changePlayState', playState.play);
  await expect.poll(() => demo.openSounds()).toBe(1);
  const { length } = seen;
  await expect.poll(() => seen.length).toBeGreaterThan(length + 5); // so long the sound is on its way
  await demo.resumeSound();
  await staysTogether();

  await demo.pauseSound();
  await expect.poll(getDistance).toBe(Number.POSITIVE_INFINITY);
  await new Promise((resolve) => setTimeout(resolve, 1000)); // so long it is silent
  await demo.resumeSound();
  await staysTogether();

  await resultsOf((callback) => state.search?.step(callback, 60));
  // First the leap has to show as a distance of over a second; otherwise the next check could pass
  // on a value from before it.
  await expect.poll(getDistance).toBeGreaterThan(1000);
  await staysTogether();

  await demo.disturbSound('cut');
  // Nothing here starts the sound again after the cut: it has to come back by itself.
  await expect.poll(getDistance).toBe(Number.POSITIVE_INFINITY);
  await staysTogether();
});
