/*
 * Runs the real AudioController against demo systems in a browser and follows one microphone at a
 * time from attachAudioInput to what is heard. Three things are observed: the messages that
 * follow() collects, the connections that the demo counts as open, and the time code in the sound
 * itself. Controller and bus are shared, so each test detaches its microphone at the end or logs
 * its system out. Most steps take effect later, through the network or the player, and are
 * therefore polled.
 */
import { delay as sleep } from 'es-toolkit';
import { expect, onTestFinished, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { readTimeCode } from '../../../../demo/sound/timeCode';
import type { DemoOptions } from '../../../../demo/steering';
import { resultsOf } from '../../../../test/browser/answerOf';
import { tapSound } from '../../../../test/browser/tapSound';
import { getSearch } from '../../api-v2/search/getSearch';
import { AudioDevice } from '../../api-v2/video/AudioDevice';
import type { Search } from '../../api-v2/video/Search';
import { publish, subscribe } from '../core/bus';
import { mode } from '../core/types';
import { state } from '../state/state';
import { loadSystem } from '../systems/loadSystem';
import { logOut } from '../systems/logOut';
import { StateManager } from '../systems/StateManager';
import { startDemoSystems } from '../systems/testing/startDemoSystems';
import { AudioController } from './AudioController';

const PATH = 'audio.web';

// Both live as long as the page, so all tests share them.
new AudioController();
new StateManager();

/** What is told of the sound from now on, such as "audioInputAttached Tone", or "Tone Paused". */
function follow(): string[] {
  const told: string[] = [];
  const ending = new AbortController();
  onTestFinished(() => ending.abort());
  for (const name of ['audioInputAttached', 'audioInputDetached'] as const) {
    // A detachment in a mode without a microphone carries no input, hence the question mark.
    subscribe(name, (input) => told.push(`${name} ${input?.name}`), ending.signal);
  }
  subscribe('audioInputInterrupted', ({ name }, reason) => told.push(`${name} ${reason}`), ending.signal);
  return told;
}

/** The test room in live mode, whose microphones have been listed. */
async function enterTestRoom(options: DemoOptions = {}) {
  const { demo, service, first: room } = await startDemoSystems({ recorders: ['testRoom'], ...options });
  publish('setStateControllerService', service);
  publish('modeChange', mode.live);
  onTestFinished(() => {
    // Detaching concerns the current mode alone, so it comes before the change to configuration,
    // where it would find nothing to end.
    publish('detachAudioInput');
    publish('modeChange', mode.configuration);
  });
  await loadSystem(room);
  // The list is asked for when the system is loaded or, if no format is chosen by then, when the
  // formats arrive. Both ways take a moment.
  await expect.poll(() => room.audio.length).toBeGreaterThan(1);
  const [tone, time] = room.audio;
  if (!tone || !time) throw new Error('The test room has no microphones.');
  return { demo, room, tone, time };
}

// It comes first, since the formats are asked for once.
test('what was attached last before the formats are known is heard once they are', async () => {
  const { demo, service, first: room } = await startDemoSystems({ recorders: ['testRoom'] });
  onTestFinished(() => publish('detachAudioInput'));
  const microphone = (id: string, name: string) => new AudioDevice(room.server, id, name, true, true);
  const told = follow();
  publish('modeChange', mode.live);
  // The request has to be held before the service is published, since that message asks for the
  // formats at once.
  await demo.hold(PATH);
  publish('setStateControllerService', service);
  publish('attachAudioInput', microphone('1', 'Tone'));
  publish('detachAudioInput');
  publish('attachAudioInput', microphone('1', 'Tone'));
  publish('attachAudioInput', microphone('2', 'Time'));
  // Without a format no sound is started, so none of the attachments is told. Detaching is told
  // even so.
  expect(told).toEqual(['audioInputDetached Tone']);

  await demo.release(PATH);

  await expect.poll(() => told.at(-1)).toBe('audioInputAttached Time');
  await expect.poll(() => demo.openSounds()).toBe(1);
  // Time took the place of Tone while both were waiting, so the second Tone is never announced.
  expect(told).toHaveLength(2);
});

test('each mode has its sound: that of live mode goes and comes, and that of a search starts where the search stands', async () => {
  const { demo, room, tone, time } = await enterTestRoom();
  const told = follow();
  publish('attachAudioInput', tone);
  await expect.poll(() => demo.openSounds()).toBe(1);

  publish('modeChange', mode.search);
  await expect.poll(() => demo.openSounds()).toBe(0);
  publish('attachAudioInput', time); // there is no search yet
  const start = new Date(Date.now() - 600_000);
  const recording = { start: start.getTime(), end: Date.now(), flags: 1 };
  await demo.setRecordings(room.server.id, { microphone: time.id }, [recording]); // else it has gaps
  const [search] = await resultsOf<[Search]>((callback) =>
    getSearch(callback, [...room.cameras.slice(0, 1), time], start, new Date(), true),
  );
  publish('searchCreated', search);
  onTestFinished(() => publish('searchDestroyed'));
  await resultsOf((callback) => search.step(callback, 60));
  const [stands] = await resultsOf<[Date]>((callback) => search.getTime(callback));
  publish('attachAudioInput', time);
  await expect.poll(() => demo.openSounds()).toBe(1);
  // A second request for the same search shows what the address delivers, without a tap on the
  // player.
  const heard = await firstSecond(time.getAudio('mp3', search.searchId));
  // The code is read half a second into the sound, which is why 500 is taken off below to get the
  // time of its beginning.
  const recorded = readTimeCode(
    heard.getChannelData(0),
    heard.sampleRate,
    heard.sampleRate / 2,
    start.getTime(),
  );
  // An unreadable code counts as 0, which is far from any real time and fails the check.
  expect(Math.abs((recorded ?? 0) - 500 - stands.getTime())).toBeLessThan(100);

  publish('modeChange', mode.live);
  // Leaving live mode stopped the sound but kept the microphone in the map, so the return plays it
  // without a new attachment.
  expect(state.audioInput).toBe(tone);
  const asked = async () => (await demo.requests(PATH)).map(({ query }) => Object.fromEntries(query)).at(-1);
  await expect.poll(asked).toMatchObject({ a: `${tone.id}`, s: room.server.sessionId, type: 'mp3' });
  // The return to live mode is not told again, since Tone still counts as told.
  expect(told).toEqual(['audioInputAttached Tone', 'audioInputAttached Time']);
});

test('live sound that ends or falls behind says so, and is heard again', async () => {
  const { demo, tone } = await enterTestRoom();
  const told = follow();
  publish('attachAudioInput', tone);
  // The original is bound before the spy is set, or the replacement would call itself without end.
  const now = performance.now.bind(performance);
  const sleepAWhile = () => void vi.spyOn(performance, 'now').mockImplementation(() => now() + 60_000);
  onTestFinished(() => void vi.restoreAllMocks());
  // The clock stays a minute ahead until the test ends, so that disturbance comes last.
  for (const disturb of [() => demo.disturbSound('end'), sleepAWhile]) {
    await expect.poll(() => demo.openSounds()).toBe(1);
    told.length = 0;
    await disturb();
    // An interruption takes back that Tone was told, which is why its return is announced again.
    await expect.poll(() => told).toEqual(['Tone Connecting…', 'audioInputAttached Tone']);
  }
});

test('live sound of a low bit rate is heard soon, and catches up after a stall', async () => {
  const tap = tapSound();
  const play = vi.spyOn(HTMLMediaElement.prototype, 'play');
  onTestFinished(() => void vi.restoreAllMocks());
  const { demo, time } = await enterTestRoom({ hasSlowMp3: true });
  publish('attachAudioInput', time);
  await expect.poll(() => play.mock.contexts).toHaveLength(1);
  // The player is kept inside the sound; the spy on play reveals it as the object on which play
  // was called.
  const [player] = play.mock.contexts as HTMLAudioElement[];
  if (!player) throw new Error('Nothing plays.');
  let stalls = 0;
  player.addEventListener('waiting', () => {
    stalls += 1;
  });
  const context = new AudioContext();
  onTestFinished(() => context.close());
  // Once a context has taken over the element, its sound goes nowhere else, so it must be led on
  // to the output.
  context.createMediaElementSource(player).connect(context.destination);

  /** Milliseconds from what is said to what is heard. */
  const getDelay = () => {
    const heard = tap.take();
    if (!heard) return Number.POSITIVE_INFINITY;
    const { samples, rate, time: since } = heard;
    const place = Math.round(samples.length / 2);
    // The moment at which the middle sample is heard: at a rate of 48,000, for example, place
    // 24,000 adds 500 milliseconds to the start of the piece.
    const heardAt = performance.timeOrigin + since + (1000 * place) / rate;
    // Without a readable code the delay is infinite, so a wait for a short delay goes on.
    return heardAt - (readTimeCode(samples, rate, place, heardAt) ?? Number.NEGATIVE_INFINITY);
  };
  await expect.poll(getDelay).toBeLessThan(1000);
  await demo.pauseSound();
  await sleep(1500);
  await demo.resumeSound();
  await expect.poll(getDelay).toBeGreaterThan(1500);
  // After each stall, it keeps twice as much for the next one. A busy machine brings some of its own.
  const getExcess = () => getDelay() - Math.min(500 * 2 ** stalls, 2000);
  // Without a stall 500 milliseconds are allowed, with one 1000, and from the second on 2000.
  // After one stall the delay must thus fall below 1200.
  await expect.poll(getExcess).toBeLessThan(200);
});

test('sound that the browser holds back begins with the next key, once', async () => {
  const { demo, tone } = await enterTestRoom();
  const play = vi.spyOn(HTMLMediaElement.prototype, 'play');
  onTestFinished(() => void vi.restoreAllMocks());
  // Only the first call is refused, as a browser does before the user has touched the page; later
  // calls reach the real play.
  play.mockRejectedValueOnce(new DOMException('', 'NotAllowedError'));
  const told = follow();
  publish('attachAudioInput', tone);
  // The attachment is told as soon as the sound is set up, before the browser refuses to play it.
  await expect.poll(() => told).toEqual(['audioInputAttached Tone', 'Tone Paused']);
  await expect.poll(() => demo.openSounds()).toBe(0);
  await userEvent.keyboard('ab');
  await expect.poll(() => told).toHaveLength(3);
  expect(told.at(-1)).toBe('audioInputAttached Tone');
  // One refused call and one successful call: the first key starts the sound, and the second must
  // not start it again.
  expect(play).toHaveBeenCalledTimes(2);
});

test('a microphone that was switched off for a while, or paused with a key, is known to be silent until it is heard again', async () => {
  const play = vi.spyOn(HTMLMediaElement.prototype, 'play');
  onTestFinished(() => void vi.restoreAllMocks());
  const { demo, tone } = await enterTestRoom();
  const told = follow();
  publish('attachAudioInput', tone);
  const isHeard = () => {
    // A position above zero proves that the player has really played, not just that it was asked
    // to.
    const [player] = play.mock.contexts as HTMLAudioElement[];
    return player && player.currentTime > 0 ? player : undefined;
  };
  await expect.poll(isHeard).toBeDefined();

  // The element is paused directly, past the controller, as a media key would do it.
  isHeard()?.pause();
  await expect.poll(() => told).toEqual(['audioInputAttached Tone', 'Tone Paused']);
  void isHeard()?.play();
  await expect.poll(() => told.at(-1)).toBe('audioInputAttached Tone');

  tone.enabled = false;
  await demo.disturbSound('end');
  // The three messages told so far are skipped. The connection that ended and the next attempt are
  // each told, with no attachment between them.
  await expect.poll(() => told.slice(3)).toEqual(Array(2).fill('Tone Connecting…'));
  tone.enabled = true;
  await expect.poll(() => told.at(-1)).toBe('audioInputAttached Tone');
});

test('a log-out ends the sound of its system, also that of another mode', async () => {
  const { demo, room, tone } = await enterTestRoom();
  const told = follow();
  publish('attachAudioInput', tone);
  // Tone stays attached to live mode while the page is in another one, so the log-out has to find
  // it there.
  publish('modeChange', mode.configuration);
  logOut(room);
  expect(room.audio).toEqual([]);
  publish('modeChange', mode.live);
  // Nothing is told for a mode that isn't current: its microphone is just dropped, and the return
  // to live mode finds none.
  expect(told).toEqual(['audioInputAttached Tone']);

  publish('attachAudioInput', tone);
  logOut(room);
  // This time Tone belongs to the current mode, so the log-out detaches it and says so.
  expect(told.slice(1)).toEqual(['audioInputAttached Tone', 'audioInputDetached Tone']);
  await expect.poll(() => demo.openSounds()).toBe(0);
});

async function firstSecond(address: string): Promise<AudioBuffer> {
  const reader = (await fetch(address)).body?.getReader();
  let mp3: number[] = [];
  while (reader && mp3.length < 40_000) mp3 = [...mp3, ...((await reader.read()).value ?? [])];
  // The sound may go on without end, so the reader gives it up once it has enough bytes.
  await reader?.cancel();
  // Decoding brings the sound to the rate of this context, so half a second is 24,000 samples.
  return new OfflineAudioContext(1, 1, 48_000).decodeAudioData(Uint8Array.from(mp3).buffer);
}
