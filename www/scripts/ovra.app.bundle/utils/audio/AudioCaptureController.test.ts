/*
 * Presses and releases the talk button through `AudioCaptureController` and checks what follows:
 * which microphones are open, what the stores report, which samples reach a speaker and what the
 * user is told. The microphone is either a fake phone, into which `say` pushes chosen samples, or
 * the one of the browser behind a spied `getUserMedia`. Tests that follow sound to its end start a
 * depot and read back with `heardBy` what has arrived there. Where exact durations matter, the
 * clock is stopped after the speaker has been fetched, and the test moves time on by itself.
 */
import { range, uniq } from 'es-toolkit';
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import type { Answer } from '../../../../../demo/steering';
import type { Demo } from '../../../../../test/browser/demo';
import { startDepot } from '../../../../../test/browser/depot';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { connectRecorder } from '../../../../../test/browser/knownRecorders';
import { playHabit } from '../../../../../test/browser/playHabit';
import { stopClock } from '../../../../../test/browser/stopClock';
import { beginCall, endCall, loseSoundToCalls } from '../../../../../test/inside/habits/sound';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import HostDeviceActions from '../../actions/HostDeviceActions';
import PanelActions from '../../actions/PanelActions';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import type { FakePhone } from '../../host/fake/FakePhone';
import { appFlux } from '../../libs/appFlux';
import { AudioPlaybackController } from '../../libs/audio/AudioPlaybackController';
import { AudioRequest, AudioRequestSource } from '../../libs/audio/AudioRequest';
import { runLater } from '../../libs/flux/runLater';
import { PageTypes } from '../../libs/PageTypes';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import HostDeviceStore from '../../stores/HostDeviceStore';
import { Permission } from '../../types/Permission';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { AudioCaptureController } from './AudioCaptureController';

const { urls } = KZWEB2;
/**
 * Picks out the requests that carry speech, for the demo to hold or to answer in a given way.
 */
const talk = { path: urls.audio, action: 'talk' };

beforeEach(() => {
  // What one test leaves in these stores would count in the next: a message that is still showing
  // isn't set a second time, and `hasTalked` decides whether a microphone that never opened is
  // told of as silent.
  appFlux.recycle('ApplicationStore');
  appFlux.recycle('HostDeviceStore');
  HostDeviceActions.audioCaptureSupported(true);
  // Some tests end with the button still held, and their microphone would stay open into the next.
  // Where no press is left, this does nothing.
  onTestFinished(() => AudioCaptureController.stopAudioCapture());
});

/**
 * Returns before the microphone is open, so a test has to wait for that before it says anything.
 */
const press = (device: KZWEB2.AudioDevice) => AudioCaptureController.startAudioCapture(device);

const release = () => AudioCaptureController.stopAudioCapture();

/** A microphone that is granted when the test says so. */
const microphones = {
  // `grants` is never emptied, so its length counts the requests of the whole test. Granting the
  // old ones again changes nothing, since their promises are settled.
  phone() {
    const phone = startFakePhone();
    const grants: (() => void)[] = [];
    phone.onOpenInput = () => new Promise((resolve) => grants.push(resolve));
    // Opening alone doesn't make the capture active, the first samples do. Without them the wait
    // for `getAudioCaptureActive` would never end.
    keepSounding(phone);
    return {
      countOpen: () => phone.openInputs.size,
      countRequests: () => grants.length,
      grantAll: async () => grants.forEach((grant) => void grant()),
    };
  },
  browser() {
    const { mediaDevices } = navigator;
    const getUserMedia = mediaDevices.getUserMedia.bind(mediaDevices);
    const grants: (() => void)[] = [];
    const streams: Promise<MediaStream>[] = [];
    const tracks: MediaStreamTrack[] = [];
    // The real `getUserMedia` is called only once the test has granted the request, so a press can
    // end while its request is still unanswered.
    const spy = vi.spyOn(mediaDevices, 'getUserMedia').mockImplementation(async (wish) => {
      const stream = new Promise<void>((resolve) => grants.push(resolve)).then(() => getUserMedia(wish));
      streams.push(stream);
      tracks.push(...(await stream).getTracks());
      return stream;
    });
    onTestFinished(() => spy.mockRestore());
    return {
      // A track stays `live` until it is stopped, so this counts what has been opened and not
      // closed again.
      countOpen: () => tracks.filter(({ readyState }) => readyState === 'live').length,
      countRequests: () => grants.length,
      async grantAll() {
        for (const grant of grants) grant();
        // Waits until the granted streams exist, so that one which opens after its press is over
        // is counted too.
        await Promise.all(streams);
      },
    };
  },
};

test.each(['phone', 'browser'] as const)(
  'in a %s, every press asks for the microphone once, and however it ends, nothing stays open',
  async (host) => {
    const { server } = connectRecorder(Permission.live.twoWayAudio);
    const intercom = new KZWEB2.AudioDevice(server, '1', 'Intercom', true, true, true, 0, 8000);
    const { countOpen, countRequests, grantAll } = microphones[host]();
    // Something has to be playing, or there would be nothing for a press to pause and for its end
    // to resume.
    AudioPlaybackController.play(new AudioRequest(new AudioRequestSource(intercom)));
    const endings = {
      'the button is released': release,
      'the page changes': () => ApplicationActions.changePage(PageTypes.settings),
      'the page is hidden': () => document.dispatchEvent(new Event('visibilitychange')),
      'the phone pauses': () => document.dispatchEvent(new Event('pause')),
      'the recorder is switched off': () => ServerActions.disableServer(server),
    };

    expect(countRequests()).toBe(0);
    for (const [index, [name, end]] of Object.entries(endings).entries()) {
      // The last of the endings switches the recorder off, and it does so twice in its round, so
      // it is enabled anew before each half.
      ServerActions.enableServer(server);
      press(intercom);
      expect(AudioPlaybackController.isActive(), name).toBe(false);
      await grantAll();
      await expect.poll(countOpen).toBe(1);
      await expect.poll(HostDeviceStore.getAudioCaptureActive).toBe(true);
      end();
      // Checked without waiting: the microphone has to be closed by the time the ending returns,
      // not some time later.
      expect(countOpen(), name).toBe(0);

      ServerActions.enableServer(server);
      // Here two presses are over before either has its microphone. Both grants arrive late, and
      // each has to be closed on arrival instead of making the capture active again.
      press(intercom);
      end();
      press(intercom);
      release();
      await grantAll();
      await expect.poll(countOpen).toBe(0);
      await expect.poll(HostDeviceStore.getAudioCaptureActive).toBe(false);
      expect(AudioPlaybackController.isActive(), name).toBe(true);
      // Each round presses three times, once in the first half and twice in the second, so the
      // count is 3 after the first ending and 15 after the fifth.
      expect(countRequests()).toBe(3 * (index + 1));
    }
  },
);

test.each([
  { event: 'the chosen speaker is listed anew', id: '1', isOver: false },
  { event: 'another speaker is chosen', id: '2', isOver: true },
  { event: 'all data is reset', id: undefined, isOver: true },
])('when $event, talking is over: $isOver', async ({ id, isOver }) => {
  const phone = startFakePhone();
  const { server } = connectRecorder(Permission.live.twoWayAudio);
  const choose = (speaker: string) => {
    // Choosing the same id twice makes two objects for one speaker. The watch compares their keys,
    // so for id 1 talking goes on, and for id 2 it ends.
    const audioDevice = new KZWEB2.AudioDevice(server, speaker, 'Speaker', true, true, true, 0, 8000);
    PanelActions.setAudioOutput({ id: PanelGroupTypes.live, audioDevice });
    return audioDevice;
  };
  // The page and then the speaker have to be set before the press starts, because the watch
  // remembers both at that moment and takes a later difference for the end.
  ApplicationActions.changePage(PageTypes.live);
  press(choose('1'));
  await expect.poll(() => phone.openInputs.size).toBe(1);
  if (id) choose(id);
  else ApplicationActions.resetAllData();
  expect(phone.openInputs.size).toBe(isOver ? 0 : 1);
});

// Whoever leaves by their own doing gets no message. The other endings happen to them while they
// talk, so they have to learn that nobody hears them.
test.each<{ event: string; end: (server: KZWEB2.Server) => void; isTold: boolean }>([
  {
    event: 'the next log-in brings no right to talk',
    end(server) {
      // The new group may still watch live but lacks the right to talk, which `may('talk',
      // device)` looks for when the permissions change.
      server.setUserGroup(
        new KZWEB2.UserGroup('', 0, new KZWEB2.UserGroupPermissions([Permission.live.base])),
      );
      ServerActions.performLoginSuccess(server, ServerLoginTypes.none);
    },
    isTold: true,
  },
  { event: 'the recorder is switched off', end: ServerActions.disableServer, isTold: true },
  {
    event: 'the recorder is listed no longer',
    // An empty list takes the recorder out of the store, so looking it up by its key finds
    // nothing, although nobody has switched it off.
    end: ({ service }) => ServiceActions.fetchServersSuccess(service, []),
    isTold: true,
  },
  {
    event: 'the user disconnects the speaker',
    end: () => PanelActions.removeAudioOutput(PanelGroupTypes.live),
    isTold: false,
  },
  {
    event: 'the user leaves the page',
    end: () => ApplicationActions.changePage(PageTypes.settings),
    isTold: false,
  },
])('whoever still talks when $event is told: $isTold', async ({ end, isTold }) => {
  const phone = startFakePhone();
  const { server } = connectRecorder(Permission.live.twoWayAudio);
  const audioDevice = new KZWEB2.AudioDevice(server, '1', 'Gate', true, true, true, 0, 8000);
  ApplicationActions.changePage(PageTypes.live);
  PanelActions.setAudioOutput({ id: PanelGroupTypes.live, audioDevice });
  press(audioDevice);
  await expect.poll(() => phone.openInputs.size).toBe(1);
  end(server);
  await expect.poll(() => phone.openInputs.size).toBe(0);
  // The message is put off with `runLater`, so one more such turn has to pass. Otherwise an empty
  // list could just mean that the message hasn't come yet.
  await new Promise((resolve) => runLater(() => resolve(undefined)));
  const messages = ApplicationStore.getState().snackbars.map(({ message }) => message);
  // Compares the whole list, so a cut-off that was told twice would fail as well.
  expect(messages).toEqual(isTold ? ['What you say does not reach Gate.'] : []);
});

/** Milliseconds of speech that are worth a request. */
const PIECE = 200;

/**
 * Reaches each input that is open at this moment, and nobody if there is none. Samples have to fit
 * into 16 signed bits, as `Int16Array.from` wraps others round without a word.
 */
function say({ openInputs }: FakePhone, ...samples: number[]): void {
  for (const { onSamples } of openInputs) onSamples(Int16Array.from(samples));
}

/** A microphone gives sound also while nobody speaks. It is too little to be worth a request. */
function keepSounding(phone: FakePhone): void {
  const timer = setInterval(() => say(phone, 0), 100);
  onTestFinished(() => clearInterval(timer));
}

/** The samples that have reached a speaker, or any. */
async function heardBy({ talkBack }: Demo, speaker?: KZWEB2.AudioDevice): Promise<number[]> {
  // The demo's id of the device is made a string first, because `speaker.id` is one and a strict
  // comparison with a number would never match.
  const pieces = (await talkBack()).filter(({ device }) => !speaker || `${device}` === speaker.id);
  // Two bytes make one sample, the lower one first on usual machines: 0x00 and 0x80 become
  // -0x8000. `Uint8Array.from` makes a buffer of exactly these bytes, and an odd number of them
  // would throw.
  return pieces.flatMap(({ bytes }) => [...new Int16Array(Uint8Array.from(bytes).buffer)]);
}

test('what is said goes to the speaker of its press, sample by sample', async () => {
  const phone = startFakePhone();
  const { demo, fetchAudioDevice } = await startDepot();
  const [speaker, intercom] = [await fetchAudioDevice('speaker'), await fetchAudioDevice('reception')];
  // Rises from -16384 by 16 to 15600, so no two samples are alike and one that is lost, doubled or
  // misplaced shows up.
  const words = range(2000).map((index) => index * 16 - 0x4000);

  press(speaker);
  await expect.poll(() => phone.openInputs.size).toBe(1);
  say(phone, ...words);
  // The second press ends the first by itself. What was said before must still go to the first
  // speaker, although it may not have left yet.
  press(intercom); // with no release in between
  await expect.poll(() => phone.openInputs.size).toBe(1);
  // The lowest and the highest value that a sample can have, which must arrive without being
  // clipped.
  say(phone, -0x8000, 0x7fff);
  release();

  await expect.poll(() => heardBy(demo, speaker)).toEqual(words);
  await expect.poll(() => heardBy(demo, intercom)).toEqual([-0x8000, 0x7fff]);
});

test('on a slow road no word overtakes another, and a connection that is dead holds up none for long', async () => {
  const phone = startFakePhone();
  const { demo, fetchAudioDevice } = await startDepot();
  press(await fetchAudioDevice('speaker'));
  await expect.poll(() => phone.openInputs.size).toBe(1);
  // At 8000 samples a second, 1600 of them last 200 milliseconds, so each word fills one `PIECE`.
  // One value throughout lets `uniq` reduce a word to a single number.
  const speak = (word: number) => say(phone, ...Array<number>(1600).fill(word));
  const countSent = async () =>
    (await demo.requests(urls.audio)).filter(({ method }) => method === 'POST').length;

  await demo.hold(talk);
  for (const word of [1, 2, 3]) speak(word);
  // While the first request is held, the second and third word wait. They then leave in one
  // request, which makes two for three words.
  await expect.poll(countSent).toBe(1);
  await demo.release(talk);
  await expect.poll(async () => uniq(await heardBy(demo))).toEqual([1, 2, 3]);
  expect(await countSent()).toBe(2);

  // Word 4 goes into a request that is never answered and is lost. Words 5 and 6 have to arrive
  // all the same, so the sender must give up waiting for it.
  await demo.answerOne(talk, { fault: 'silence' });
  for (const word of [4, 5, 6]) speak(word);
  await expect.poll(async () => uniq(await heardBy(demo))).toEqual([1, 2, 3, 5, 6]);
  release();
});

test.each([
  { given: 'in time', wait: 1800, isHeard: true },
  { given: 'too late', wait: 2100, isHeard: false },
])(
  'after a pause, the first words wait for the new log-in, which comes $given, and leave in their order',
  async ({ wait, isHeard }) => {
    const phone = startFakePhone();
    const { demo, fetchAudioDevice } = await startDepot();
    const speaker = await fetchAudioDevice('speaker');
    const { server } = speaker;
    ServerActions.performLoginSuccess(server, ServerLoginTypes.none);
    ServiceActions.setRefreshing(server, true);
    stopClock();
    press(speaker);
    await vi.waitFor(() => expect(phone.openInputs.size).toBe(1));
    // A wait of 1800 milliseconds gives the words 0 to 8, one every 200, all of them spoken before
    // the log-in has come.
    const words = range(wait / PIECE);
    for (const word of words) {
      await vi.advanceTimersByTimeAsync(PIECE);
      say(phone, ...Array<number>(1600).fill(word));
    }
    await vi.advanceTimersByTimeAsync(wait % PIECE);
    ServerActions.performLoginSuccess(server, ServerLoginTypes.none);
    // Follows the log-in directly, so the speech is finished before it has begun: `begin` runs in
    // a promise callback, after this code. What was kept must be sent even so.
    release();

    const told = isHeard ? undefined : 'What you say does not reach Gate Speaker.';
    await expect.poll(() => ApplicationStore.getActiveSnackbar()?.message).toBe(told);
    await expect.poll(async () => uniq(await heardBy(demo))).toEqual(isHeard ? words : []);
  },
);

test.each([8000, 48_000])('the voice of the browser arrives at %i samples a second', async (frequency) => {
  const { demo, fetchAudioDevice } = await startDepot();
  const speaker = await fetchAudioDevice('speaker');
  // `startAudioCapture` reads the rate from the device, so this has to come before the press.
  speaker.frequency = frequency;
  const countPieces = async () =>
    (await demo.requests(urls.audio)).filter(({ method }) => method === 'POST').length;

  // Taken before the press, so that the time measured is never shorter than the time recorded.
  const start = performance.now();
  press(speaker);
  await expect.poll(countPieces).toBeGreaterThanOrEqual(15); // of a fifth of a second each
  const samples = (await demo.talkBack()).reduce((count, { bytes }) => count + bytes.length / 2, 0);
  // Fifteen pieces are three seconds of sound. Asking for more than two, 16000 samples at 8000 a
  // second, leaves room for pieces that are still on their way.
  expect(samples).toBeGreaterThan(2 * frequency);
  // Sound can't last longer than its recording took. Samples taken at 48000 a second and passed on
  // as 8000 would seem to last six times as long.
  expect((samples / frequency) * 1000).toBeLessThan(performance.now() - start);
  release();
});

const unheard = 'What you say does not reach Gate Speaker.';
const lossy = 'Some transmitted audio is being lost due to poor network connectivity.';

// Only a refusal or an ended session ends the press. In the other cases later words may still get
// through, so the microphone stays open even when the user is told.
test.each<{ given: string; answers: Answer[]; told: string[]; endsPress?: true }>([
  {
    given: 'the recorder refuses it',
    answers: [{ body: { success: false } }],
    told: [unheard],
    endsPress: true,
  },
  { given: 'the session has ended', answers: [{ status: 403 }], told: [unheard], endsPress: true },
  { given: 'the connections break', answers: [{ fault: 'drop' }], told: [unheard] },
  { given: 'nothing answers', answers: [{ fault: 'silence' }], told: [unheard] },
  { given: 'only some of it arrives', answers: [{}, { fault: 'silence' }], told: [lossy] },
  { given: 'the reply is a mere word', answers: [{ body: 'OK' }], told: [] },
  { given: 'a page answers', answers: [{ body: '<html>Please log in</html>' }], told: [unheard] },
])('whoever talks while $given is told $told', async ({ answers, told, endsPress }) => {
  const phone = startFakePhone();
  // Keeps the microphone from counting as silent while the answers are awaited, which would end
  // the press and tell the same message for another reason.
  keepSounding(phone);
  const { demo, fetchAudioDevice } = await startDepot();
  const messages: string[] = [];
  onTestFinished(
    appFlux.listenTo(ApplicationActions.setSnackbar, ({ message }) => void messages.push(message)),
  );
  await demo.answer(talk, ...answers);
  press(await fetchAudioDevice('speaker'));
  await expect.poll(() => phone.openInputs.size).toBe(1);
  for (const word of range(4)) say(phone, ...Array<number>(1600).fill(word)); // the last three leave together

  // Both requests have to be over before the messages are compared, or one that comes with the
  // second answer would be missed.
  const isAnswered = async () => {
    const requests = (await demo.requests(urls.audio)).filter(({ method }) => method === 'POST');
    return requests.length >= 2 && requests.every(({ endedAt }) => endedAt);
  };
  await expect.poll(isAnswered).toBe(true);
  await expect.poll(() => messages).toEqual(told);
  expect(phone.openInputs.size).toBe(endsPress ? 0 : 1);
  release();
  // The release must not add a message of its own, and one that was put off would come only in a
  // later turn.
  await new Promise((resolve) => runLater(() => resolve(undefined)));
  expect(messages).toEqual(told);
});

test('whoever loses the microphone to a call is told to try again, not to allow its use', async () => {
  const phone = startFakePhone();
  const { fetchAudioDevice } = await startDepot();
  press(await fetchAudioDevice('speaker'));
  await expect.poll(() => phone.openInputs.size).toBe(1);
  // The input reports an error after it has opened, which here means that something else has taken
  // it, not that the user has forbidden it.
  for (const { onError } of phone.openInputs) onError();
  const busy = 'The microphone is in use elsewhere. Try again in a moment.';
  await expect.poll(() => ApplicationStore.getActiveSnackbar()?.message).toBe(busy);
  expect(phone.openInputs.size).toBe(0);
});

describe('a microphone that is open and gives no sound', () => {
  const told = () => ApplicationStore.getActiveSnackbar()?.message;

  // A microphone gets longer to give its first sound than to go on after one. With no sound at all
  // it is still open after 2000 milliseconds and closed after 3000.
  test.each([
    { given: 'from the beginning', sounds: 0, endsAfter: 3000 },
    { given: 'any more', sounds: 5, endsAfter: 1000 },
  ])('$given never seems to be heard, and the user is told', async ({ sounds, endsAfter }) => {
    const phone = startFakePhone();
    const { fetchAudioDevice } = await startDepot();
    const speaker = await fetchAudioDevice('speaker');
    stopClock();
    press(speaker);
    await vi.waitFor(() => expect(phone.openInputs.size).toBe(1));
    expect(HostDeviceStore.getAudioCaptureActive()).toBe(false);
    // Five sounds, 700 milliseconds apart, take 3500 in all. That is beyond the limit for the
    // first sound, so the press survives only if each sound starts the count anew.
    for (const _ of range(sounds)) {
      say(phone, 0);
      await vi.advanceTimersByTimeAsync(700);
    }
    await vi.advanceTimersByTimeAsync(endsAfter - 1000);
    expect(phone.openInputs.size).toBe(1);
    expect(HostDeviceStore.getAudioCaptureActive()).toBe(sounds > 0);
    await vi.advanceTimersByTimeAsync(1000);
    expect(phone.openInputs.size).toBe(0);
    expect(HostDeviceStore.getAudioCaptureActive()).toBe(false);
    await vi.waitFor(() => expect(told()).toBe(unheard));
  });

  test('until the button is released has sent nothing, and the user is told unless they only touched it', async () => {
    startFakePhone();
    const { fetchAudioDevice } = await startDepot();
    const speaker = await fetchAudioDevice('speaker');
    stopClock();
    // The two durations lie on either side of `SHORTEST_WORD`, which is 500. The short one has to
    // come first, because the message of the long one would still be showing.
    for (const [duration, message] of [
      [300, undefined],
      [800, unheard],
    ] as const) {
      press(speaker);
      await vi.advanceTimersByTimeAsync(duration);
      release();
      await vi.advanceTimersByTimeAsync(0);
      expect(told()).toBe(message);
    }
  });

  test('isn’t meant where the finger goes to answer whether it may be used', async () => {
    const { fetchAudioDevice } = await startDepot();
    const speaker = await fetchAudioDevice('speaker');
    const { countRequests, grantAll } = microphones.browser();
    stopClock();
    press(speaker);
    // Long enough to count as talking, yet the request is unanswered and nobody has talked before,
    // so the release can't be held against the microphone.
    await vi.advanceTimersByTimeAsync(800);
    expect(countRequests()).toBe(1);
    release();
    await vi.advanceTimersByTimeAsync(0);
    await grantAll();
    await vi.advanceTimersByTimeAsync(0);
    expect(told()).toBeUndefined();
  });

  test.each(['phone', 'browser'] as const)(
    'since it opens slowly in a %s is told of once the user has talked: nobody is asked any more',
    async (host) => {
      const { fetchAudioDevice } = await startDepot();
      const speaker = await fetchAudioDevice('speaker');
      const { grantAll } = microphones[host]();
      press(speaker);
      await grantAll();
      // Once sound has come, `hasTalked` holds. The next press is never granted, and its wait now
      // counts as silence instead of as a question to the user.
      await expect.poll(HostDeviceStore.getAudioCaptureActive).toBe(true);
      release();
      stopClock();
      press(speaker);
      await vi.advanceTimersByTimeAsync(800);
      release();
      await vi.waitFor(() => expect(told()).toBe(unheard));
    },
  );

  test('during a call is heard again with the first press after it', async () => {
    playHabit(loseSoundToCalls);
    const { fetchAudioDevice } = await startDepot();
    const speaker = await fetchAudioDevice('speaker');
    const { countOpen, grantAll } = microphones.browser();
    const open = async () => {
      press(speaker);
      await grantAll();
      await expect.poll(countOpen).toBe(1);
    };
    await open();
    await expect.poll(HostDeviceStore.getAudioCaptureActive).toBe(true);
    release();
    await beginCall();
    // During the call the microphone does open, so only that is awaited here, and not that
    // anything is heard.
    await open();
    release();
    endCall('suspended');
    await open();
    await expect.poll(HostDeviceStore.getAudioCaptureActive).toBe(true);
  });

  test('since the system has muted it counts as silent in a browser, too', async () => {
    const { fetchAudioDevice } = await startDepot();
    const speaker = await fetchAudioDevice('speaker');
    const mute = vi.spyOn(MediaStreamTrack.prototype, 'muted', 'get').mockReturnValue(false);
    onTestFinished(() => mute.mockRestore());
    press(speaker);
    await expect.poll(HostDeviceStore.getAudioCaptureActive).toBe(true);
    // Nothing but the getter changes, and no `mute` event is sent, so the silence has to be found
    // by looking at the track.
    mute.mockReturnValue(true);
    await expect.poll(told).toBe(unheard);
    expect(HostDeviceStore.getAudioCaptureActive()).toBe(false);
  });
});

// The name of the error decides what the user is told, since each calls for something else: a
// change of settings, another try, or a microphone.
test.each<{ given: string; error: string; message: string }>([
  { given: 'is forbidden', error: 'NotAllowedError', message: 'settings of your browser' },
  { given: 'is busy', error: 'NotReadableError', message: 'in use elsewhere' },
  { given: 'is missing', error: 'NotFoundError', message: 'No microphone was found' },
])('a microphone that $given ends the press, and the user is told', async ({ error, message }) => {
  const { fetchAudioDevice } = await startDepot();
  const ask = vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockRejectedValue(new DOMException('', error));
  onTestFinished(() => ask.mockRestore());
  press(await fetchAudioDevice('speaker'));
  await expect.poll(() => ApplicationStore.getActiveSnackbar()?.message).toContain(message);
  await expect.poll(HostDeviceStore.getAudioCaptureActive).toBe(false);
  // A failure ends this press but doesn't take away the ability to talk, so the user can try
  // again.
  expect(HostDeviceStore.getAudioCaptureSupported()).toBe(true);
});

test('a microphone that is forbidden after the finger has gone to answer is told of as well, and only once', async () => {
  const { fetchAudioDevice } = await startDepot();
  const speaker = await fetchAudioDevice('speaker');
  const refusals: (() => void)[] = [];
  const ask = vi
    .spyOn(navigator.mediaDevices, 'getUserMedia')
    .mockImplementation(
      () => new Promise((_, reject) => refusals.push(() => reject(new DOMException('', 'NotAllowedError')))),
    );
  onTestFinished(() => ask.mockRestore());
  // All three presses are over before any refusal comes. A press that has ended must still report
  // it, since the user has not yet learned why nobody heard them.
  for (let presses = 0; presses < 3; presses += 1) {
    press(speaker);
    release();
  }
  for (const refuse of refusals) refuse();
  await expect
    .poll(() => ApplicationStore.getActiveSnackbar()?.message)
    .toContain('settings of your browser');
  await new Promise((resolve) => runLater(() => resolve(undefined)));
  // Three refusals ask for the same message, and the second and third find it already showing.
  expect(ApplicationStore.getState().snackbars).toHaveLength(1);
});
