import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import type { Answer } from '../../../../../demo/steering';
import { startDepot } from '../../../../../test/browser/depot';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { connectRecorder } from '../../../../../test/browser/knownRecorders';
import { stopClock } from '../../../../../test/browser/stopClock';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import HostDeviceActions from '../../actions/HostDeviceActions';
import PanelActions from '../../actions/PanelActions';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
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
const talk = { path: urls.audio, action: 'talk' };

beforeEach(() => {
  appFlux.recycle('ApplicationStore');
  HostDeviceActions.audioCaptureSupported(true);
  onTestFinished(() => AudioCaptureController.stopAudioCapture());
});

const press = (device: KZWEB2.AudioDevice) => AudioCaptureController.startAudioCapture(device);

const release = () => AudioCaptureController.stopAudioCapture();

/** A microphone that is granted when the test says so. */
const microphones = {
  phone() {
    const phone = startFakePhone();
    const grants: (() => void)[] = [];
    phone.onOpenInput = () => new Promise((resolve) => grants.push(resolve));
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
    const spy = vi.spyOn(mediaDevices, 'getUserMedia').mockImplementation(async (wish) => {
      const stream = new Promise<void>((resolve) => grants.push(resolve)).then(() => getUserMedia(wish));
      streams.push(stream);
      tracks.push(...(await stream).getTracks());
      return stream;
    });
    onTestFinished(() => spy.mockRestore());
    return {
      countOpen: () => tracks.filter(({ readyState }) => readyState === 'live').length,
      countRequests: () => grants.length,
      async grantAll() {
        for (const grant of grants) grant();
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
      ServerActions.enableServer(server);
      press(intercom);
      expect(AudioPlaybackController.isActive(), name).toBe(false);
      await grantAll();
      await expect.poll(countOpen).toBe(1);
      await expect.poll(HostDeviceStore.getAudioCaptureActive).toBe(true);
      end();
      expect(countOpen(), name).toBe(0);

      ServerActions.enableServer(server);
      press(intercom);
      end();
      press(intercom);
      release();
      await grantAll();
      await expect.poll(countOpen).toBe(0);
      await expect.poll(HostDeviceStore.getAudioCaptureActive).toBe(false);
      expect(AudioPlaybackController.isActive(), name).toBe(true);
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
    const audioDevice = new KZWEB2.AudioDevice(server, speaker, 'Speaker', true, true, true, 0, 8000);
    PanelActions.setAudioOutput({ id: PanelGroupTypes.live, audioDevice });
    return audioDevice;
  };
  ApplicationActions.changePage(PageTypes.live);
  press(choose('1'));
  await expect.poll(() => phone.openInputs.size).toBe(1);
  if (id) choose(id);
  else ApplicationActions.resetAllData();
  expect(phone.openInputs.size).toBe(isOver ? 0 : 1);
});

test('what is said goes to the speaker of its press, sample by sample', async () => {
  const phone = startFakePhone();
  const { demo, fetchAudioDevice } = await startDepot();
  const [speaker, intercom] = [await fetchAudioDevice('speaker'), await fetchAudioDevice('reception')];
  const say = (...samples: number[]) => {
    for (const { onSamples } of phone.openInputs) onSamples(Int16Array.from(samples));
  };
  const words = Array.from({ length: 2000 }, (_, index) => index * 16 - 0x4000);

  press(speaker);
  await expect.poll(() => phone.openInputs.size).toBe(1);
  say(...words);
  press(intercom); // with no release in between
  await expect.poll(() => phone.openInputs.size).toBe(1);
  say(-0x8000, 0x7fff);
  release();

  await expect.poll(demo.talkBack).toHaveLength(3);
  const heard = (await demo.talkBack()).toSorted((a, b) => b.bytes.length - a.bytes.length);
  const samplesOf = ({ device, bytes }: (typeof heard)[number]) => ({
    device: `${device}`,
    samples: [...new Int16Array(Uint8Array.from(bytes).buffer)],
  });
  expect(heard.map(samplesOf)).toEqual([
    { device: speaker.id, samples: words.slice(0, 1600) },
    { device: speaker.id, samples: words.slice(1600) },
    { device: intercom.id, samples: [-0x8000, 0x7fff] },
  ]);
});

test.each([
  { given: 'in time', wait: 1900, isHeard: true },
  { given: 'too late', wait: 2100, isHeard: false },
])(
  'after a pause, the first words wait for the new log-in, which comes $given',
  async ({ wait, isHeard }) => {
    const phone = startFakePhone();
    const { server } = connectRecorder(Permission.live.twoWayAudio);
    const gate = new KZWEB2.AudioDevice(server, '1', 'Gate', true, true, true, 0, 8000);
    const sessions: string[] = [];
    vi.spyOn(gate, 'sendSpeech').mockImplementation(() => {
      sessions.push(server.sessionId);
      return { hasBegun: () => true, giveUp: () => undefined };
    });
    await import('../../libs/audio/Speech');
    ServiceActions.setRefreshing(server, true);
    stopClock();

    press(gate);
    await vi.waitFor(() => expect(phone.openInputs.size).toBe(1));
    for (const { onSamples } of phone.openInputs) onSamples(new Int16Array(1600));
    await vi.advanceTimersByTimeAsync(wait);
    server.sessionId = '0x2';
    ServerActions.performLoginSuccess(server, ServerLoginTypes.none);
    release();
    await vi.advanceTimersByTimeAsync(100);
    expect(sessions).toEqual(isHeard ? ['0x2'] : []);
    const told = isHeard ? undefined : 'What you say does not reach Gate.';
    await vi.waitFor(() => expect(ApplicationStore.getActiveSnackbar()?.message).toBe(told));
  },
);

test.each([8000, 48_000])('the voice of the browser arrives at %i samples a second', async (frequency) => {
  const { demo, fetchAudioDevice } = await startDepot();
  const speaker = await fetchAudioDevice('speaker');
  speaker.frequency = frequency;
  const countPieces = async () =>
    (await demo.requests(urls.audio)).filter(({ method }) => method === 'POST').length;

  const start = performance.now();
  press(speaker);
  await expect.poll(countPieces).toBeGreaterThanOrEqual(15); // of a fifth of a second each
  const samples = (await demo.talkBack()).reduce((count, { bytes }) => count + bytes.length / 2, 0);
  expect(samples).toBeGreaterThan(2 * frequency);
  expect((samples / frequency) * 1000).toBeLessThan(performance.now() - start);
  release();
});

const unheard = 'What you say does not reach Gate Speaker.';
const lossy = 'Some transmitted audio is being lost due to poor network connectivity.';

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
  const { demo, fetchAudioDevice } = await startDepot();
  const messages: string[] = [];
  onTestFinished(
    appFlux.listenTo(ApplicationActions.setSnackbar, ({ message }) => void messages.push(message)),
  );
  await demo.answer(talk, ...answers);
  press(await fetchAudioDevice('speaker'));
  await expect.poll(() => phone.openInputs.size).toBe(1);
  for (const { onSamples } of phone.openInputs) onSamples(new Int16Array(4 * 1600));

  const isAnswered = async () => {
    const requests = (await demo.requests(urls.audio)).filter(({ method }) => method === 'POST');
    return requests.length >= 4 && requests.every(({ endedAt }) => endedAt);
  };
  await expect.poll(isAnswered).toBe(true);
  await expect.poll(() => messages).toEqual(told);
  expect(phone.openInputs.size).toBe(endsPress ? 0 : 1);
  release();
  await new Promise((resolve) => runLater(() => resolve(undefined)));
  expect(messages).toEqual(told);
});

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
  for (let presses = 0; presses < 3; presses += 1) {
    press(speaker);
    release();
  }
  for (const refuse of refusals) refuse();
  await expect
    .poll(() => ApplicationStore.getActiveSnackbar()?.message)
    .toContain('settings of your browser');
  await new Promise((resolve) => runLater(() => resolve(undefined)));
  expect(ApplicationStore.getState().snackbars).toHaveLength(1);
});
