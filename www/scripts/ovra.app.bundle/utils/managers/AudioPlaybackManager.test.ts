/*
 * Checks when the user is asked to permit sound, what becomes of sound that doesn't play, and what
 * is told of microphones that fail. The tests act through actions, as pages do, while a real
 * manager reacts to the stores; snackbars, panels and the state of the device show the result.
 * Before each test the stores are renewed, the clock is stopped and sound is locked. Time moves
 * only through `pass`, which also lets put-off work finish, so an expectation right after an
 * action may need `settle` first.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { playHabit } from '../../../../../test/browser/playHabit';
import { passTime, stopClock } from '../../../../../test/browser/stopClock';
import { beginCall, endCall, loseSoundToCalls } from '../../../../../test/inside/habits/sound';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import HostDeviceActions from '../../actions/HostDeviceActions';
import PanelActions from '../../actions/PanelActions';
import { appFlux } from '../../libs/appFlux';
import { AudioPlaybackController } from '../../libs/audio/AudioPlaybackController';
import { AudioRequest, AudioRequestSource } from '../../libs/audio/AudioRequest';
import { audioOutput } from '../../libs/audio/audioOutput';
import { playSystemSound } from '../../libs/audio/SystemSound';
import { runLater } from '../../libs/flux/runLater';
import { getClientViewForPanelGroup } from '../../libs/video/getClientViewForPanelGroup';
import { describeItem } from '../../overlays/association/barItems';
import ApplicationStore from '../../stores/ApplicationStore';
import HostDeviceStore from '../../stores/HostDeviceStore';
import PanelStore from '../../stores/PanelStore';
import { AudioPlaybackManager } from './AudioPlaybackManager';

const server = new KZWEB2.Server(new KZWEB2.Service('http://depot.example/'), '1');
/**
 * Switched on and with a frequency, so it can be listened to. Tests of unusable microphones make
 * their own.
 */
const gate = new KZWEB2.AudioDevice(server, '1', 'Gate', true, true, false, undefined, 8000);
/**
 * `lock(true)` reports that sound needs a touch first, `lock(false)` that it may play.
 */
const { audioPlaybackRequiresUserInteraction: lock } = HostDeviceActions;

const getMessages = () => ApplicationStore.getState().snackbars.map(({ message }) => message);
/**
 * Asks `runLater` only from a microtask, so that promise steps already in the queue have run and
 * may have put off work of their own.
 */
const settle = () => new Promise<void>((resolve) => queueMicrotask(() => runLater(resolve)));

/**
 * Browsers tell two things: whether the page was touched at any time since it was loaded, and
 * whether a touch is so recent that it still counts as the cause of what happens now.
 */
const touch = (hasBeenActive: boolean, isActive = false) =>
  vi.spyOn(Navigator.prototype, 'userActivation', 'get').mockReturnValue({ hasBeenActive, isActive });

/** Without a request, so that the real lock doesn't open meanwhile. */
async function wantSound() {
  HostDeviceActions.audioPlaybackActive({ active: true });
  await settle();
}

/**
 * Brings a request along, unlike `wantSound`, so the controller really tries to play the device.
 */
async function listen(device: KZWEB2.AudioDevice) {
  HostDeviceActions.audioPlaybackActive({
    active: true,
    request: new AudioRequest(new AudioRequestSource(device)),
  });
  await settle();
}

async function pass(milliseconds: number) {
  passTime(milliseconds);
  await settle();
}

beforeEach(() => {
  // The stores are renewed before the manager is created, so that it starts from their initial
  // state.
  appFlux.recycle('ApplicationStore', 'EventMonitoringStore', 'PanelStore', 'HostDeviceStore');
  stopClock();
  const manager = new AudioPlaybackManager();
  onTestFinished(() => manager.cleanup());
  vi.spyOn(audioOutput, 'wasPermitted').mockReturnValue(false);
  lock(true); // as a browser does until somebody touches the page
  // Nothing is fetched: only what the user is told of it matters here.
  vi.spyOn(gate, 'streamSound').mockReturnValue(() => undefined);
  // Without this, a touch that one test has pretended on the prototype would still be there in the
  // next.
  onTestFinished(() => void vi.restoreAllMocks());
});

test('the permission to play is asked for once, when sound is wanted and does not begin by itself', async () => {
  ApplicationActions.changePage('live');
  PanelActions.setAudioInput({ id: 'live', audioDevice: gate });
  // Locked sound alone is no reason to ask. The second that follows is twice as long as the wait
  // before a question.
  lock(true);
  await pass(1000);
  expect(getMessages()).toEqual([]);

  await wantSound();
  // The question comes after 500 milliseconds: at 499 there is none yet.
  await pass(499);
  expect(getMessages()).toEqual([]);
  await pass(1);
  // Sound that is wanted again while the question stands adds no second one.
  await wantSound();
  await pass(1000);
  expect(getMessages()).toEqual(['Permission required to play audio']);

  // Once sound may play, the question goes by itself, and the panel keeps its microphone.
  lock(false);
  await settle();
  expect(getMessages()).toEqual([]);
  expect(PanelStore.getAudioInput('live')).toBe(gate);
});

test.each([
  { calls: 'with a sound', type: KZWEB2.EventMonitorLinkTargetTypes.Sound, asked: 1 },
  { calls: 'with a picture', type: KZWEB2.EventMonitorLinkTargetTypes.Video, asked: 0 },
])(
  'a browser that starts with a profile that calls $calls asks $asked times at once, and with each sound that is held back',
  async ({ type, asked }) => {
    vi.spyOn(audioOutput, 'getState').mockReturnValue('locked');
    vi.spyOn(window, 'fetch').mockReturnValue(new Promise(() => {})); // the sound itself doesn't matter
    // Counts the questions that come within half a second, dismisses the one shown, and makes sure
    // that a further minute brings no other.
    const ask = async () => {
      await pass(500);
      const { length } = getMessages();
      ApplicationActions.deleteSnackbar(ApplicationStore.getActiveSnackbar()?.id ?? '');
      await pass(60_000);
      expect(getMessages()).toEqual([]);
      return length;
    };
    // Only the name of the active profile is known so far, not whether it calls with a sound, so
    // nothing is asked until the profiles have come.
    EventMonitoringActions.loadStorageData({ activeProfileName: 'Night' });
    await pass(1000);
    expect(getMessages()).toEqual([]);
    const profile = new KZWEB2.EventMonitorProfile(null, 'Night');
    const target = new KZWEB2.EventMonitorLinkTarget('', 'Chime.wav', type);
    profile.events.push(new KZWEB2.EventMonitorLink(null, profile, 'siren', null, target));
    EventMonitoringActions.fetchProfilesSuccess(server, [profile]);
    await settle();
    expect(await ask()).toBe(asked);

    // A report without events gives no reason to ask, whatever the profile calls with.
    EventMonitoringActions.addReceivedEvents({ events: [], time: new Date() });
    expect(await ask()).toBe(0);
    EventMonitoringActions.hearEvent({ device: gate }); // somebody may look there by now
    expect(await ask()).toBe(asked);
    // With the profile that calls with a picture, even a system sound that is held back asks
    // nothing: `asked` is 0 there.
    playSystemSound('Chime.wav');
    expect(await ask()).toBe(asked);
  },
);

test('a page that nobody touches asks once, however often a tour comes round to its sound', async () => {
  const rounds: string[][] = [];
  // Three rounds with nobody there, then one after a touch. The first asks, the next two stay
  // silent, and the touch makes a new question worthwhile, which gives 1, 0, 0, 1.
  for (const hasBeenActive of [false, false, false, true]) {
    touch(hasBeenActive);
    lock(true);
    await wantSound();
    await pass(500);
    rounds.push(getMessages());
    // When the sound ends, its question goes too. The messages of the round are noted before that.
    HostDeviceActions.audioPlaybackActive({ active: false });
    await settle();
    expect(getMessages()).toEqual([]);
  }
  expect(rounds.map(({ length }) => length)).toEqual([1, 0, 0, 1]);
});

test('a page in the background asks once it is seen, and keeps its sound until then', async () => {
  const hidden = vi.spyOn(document, 'hidden', 'get');
  const show = (isShown: boolean) => {
    hidden.mockReturnValue(!isShown);
    document.dispatchEvent(new Event('visibilitychange'));
  };
  show(false);
  await wantSound();
  // Sound is wanted only once, before the loop. That the second round asks again shows that it was
  // kept, and that hiding the page takes the question back without counting it as refused.
  for (const _round of ['first', 'second']) {
    await pass(60_000);
    expect(getMessages()).toEqual([]);
    show(true);
    await pass(500);
    expect(getMessages()).toEqual(['Permission required to play audio']);
    show(false);
    await settle();
  }
});

test('whoever lets that pass hears nothing, and loses the sound of no other page', async () => {
  touch(true);
  ApplicationActions.changePage('live');
  for (const id of ['live', 'videoPush']) PanelActions.setAudioInput({ id, audioDevice: gate });
  await wantSound();
  await pass(500);
  // The user has moved on before the question runs out. It must cost the page its sound for which
  // it was asked, not the one that is shown by then.
  ApplicationActions.changePage('videoPush');
  // Called directly in place of waiting until the snackbar's time is up.
  ApplicationStore.getActiveSnackbar()?.timeoutCallback?.();
  await settle();
  expect(PanelStore.getAudioInput('live')).toBeUndefined();
  expect(PanelStore.getAudioInput('videoPush')).toBe(gate);
  expect(HostDeviceStore.getAudioPlaybackActive()).toBe(false);
  expect(getMessages()).toEqual([]);
});

// Each case differs in one point from the test above, where the sound was lost: the page is no
// live page, nobody has touched it yet, or sound was permitted before. Any one of these is enough
// to keep the sound.
test.each([
  { page: 'search', asks: 'a search', hasBeenActive: true, wasPermitted: false },
  {
    page: 'live',
    asks: 'a live page that has started with nobody there',
    hasBeenActive: false,
    wasPermitted: false,
  },
  { page: 'live', asks: 'a live page that was heard before a call', hasBeenActive: true, wasPermitted: true },
] as const)('$asks asks once, and its sound goes on waiting for the next tap', async (given) => {
  touch(given.hasBeenActive);
  vi.spyOn(audioOutput, 'wasPermitted').mockReturnValue(given.wasPermitted);
  ApplicationActions.changePage(given.page);
  PanelActions.setAudioInput({ id: 'live', audioDevice: gate });
  await wantSound();
  await pass(500);
  const asked = ApplicationStore.getActiveSnackbar();
  asked?.timeoutCallback?.();
  // The callback doesn't remove the snackbar, so that is done here. Otherwise the old question
  // would be taken for a new one after the minute.
  ApplicationActions.deleteSnackbar(asked?.id ?? '');
  await pass(60_000);
  expect(HostDeviceStore.getAudioPlaybackActive()).toBe(true);
  expect(PanelStore.getAudioInput('live')).toBe(gate);
  expect(getMessages()).toEqual([]);
});

test('a view that is being edited is saved with its sound, also when that was not permitted', async () => {
  touch(true);
  ApplicationActions.changePage('editView');
  PanelActions.setAudioInput({ id: 'editView', audioDevice: gate });
  const save = async () =>
    (await getClientViewForPanelGroup('Mine', PanelStore.getContent('editView'))).audio;
  const audio = await save();
  // Makes sure that there is something to lose: two views without sound would be equal as well.
  expect(audio?.input).toBeDefined();
  await wantSound();
  await pass(500);
  ApplicationStore.getActiveSnackbar()?.timeoutCallback?.();
  // The panel has lost its microphone, yet the view is saved with the same sound as before the
  // question.
  expect(PanelStore.getAudioInput('editView')).toBeUndefined();
  expect(await save()).toEqual(audio);
});

test.each([
  { fault: 'switched off', enabled: false, frequency: 8000 },
  { fault: 'without a frequency', enabled: true, frequency: 0 },
])('a microphone that is $fault is not listened to, and the user is told', async (given) => {
  const { enabled, frequency } = given;
  await listen(new KZWEB2.AudioDevice(server, '2', 'Yard', enabled, true, false, undefined, frequency));
  expect(HostDeviceStore.getAudioPlaybackActive()).toBe(false);
  // The request must not stay behind either, or the controller would go on with a device that
  // can't be heard.
  expect(AudioPlaybackController.activeRequest).toBeUndefined();
  expect(getMessages()).toEqual(['Yard can not be listened to.']);
});

test('of a microphone that can not be listened to a tour tells once, and a tap gets its answer each time', async () => {
  const device = new KZWEB2.AudioDevice(server, '3', 'Roof', false, true, false, undefined, 8000);
  const told: number[] = [];
  // The first three rounds are those of a tour, with no recent touch. In the last one the user has
  // just tapped.
  for (const isActive of [false, false, false, true]) {
    touch(true, isActive);
    await listen(device);
    told.push(getMessages().length);
  }
  // Messages aren't dismissed in between, so these are running totals: one from the first round,
  // none from the next two, and one more for the tap.
  expect(told).toEqual([1, 1, 1, 2]);
});

test('sound that keeps failing is told once, and has the session checked, which may have ended', async () => {
  // The session turns out to be valid, so the failure has to be put down to the microphone itself.
  const checkSession = vi
    .spyOn(server, 'checkSession')
    .mockImplementation((answer) => answer(new KZWEB2.ResponseStatus(true), true));
  vi.spyOn(gate, 'streamSound').mockImplementation(({ onEnd }) => {
    // The end is reported a moment later, when the caller already has the function that stops the
    // stream.
    queueMicrotask(() => onEnd('failed'));
    return () => undefined;
  });
  lock(false);
  await listen(gate);
  await expect
    .poll(async () => {
      await pass(1000);
      return getMessages();
    })
    .toEqual(['No sound from Gate. Trying again.']);
  // A minute of further failures neither repeats the check nor, as the count at the end shows,
  // piles up messages.
  await pass(60_000);
  expect(checkSession).toHaveBeenCalledTimes(1);

  touch(true, true);
  // A new request has the session checked once more, since it may have ended meanwhile.
  await listen(gate); // as after a reconnection
  for (let seconds = 0; seconds < 5; seconds++) await pass(1000);
  expect(checkSession).toHaveBeenCalledTimes(2);
  expect(getMessages()).toHaveLength(1);
});

test('a microphone that has failed never looks connected, until it is heard again', async () => {
  const item = { instance: gate, type: KZWEB2.associationType.audioInput, isStatusOnly: false };
  const getState = () => describeItem({ ...item, panelGroup: 'live' }).state;
  PanelActions.setAudioInput({ id: 'live', audioDevice: gate });
  expect(getState()).toBe('Connected');
  let isBroken = true;
  vi.spyOn(gate, 'streamSound').mockImplementation(({ onSamples, onEnd }) => {
    // `isBroken` is read anew for each stream, so the same microphone can recover later without
    // another `listen`.
    queueMicrotask(() => (isBroken ? onEnd('failed') : onSamples(new Uint8Array(8000))));
    return () => undefined;
  });
  lock(false);
  await listen(gate);
  const stateAfterAWhile = async () => {
    await pass(1000);
    return getState();
  };
  await expect.poll(stateAfterAWhile).toBe('No sound');
  // Attempts go on for an hour, and none of them may make the microphone look connected before
  // samples arrive.
  await pass(3_600_000);
  expect(getState()).toBe('No sound');
  // Nobody asks for the sound again here: it comes back by an attempt that was still being
  // repeated.
  isBroken = false;
  await expect.poll(stateAfterAWhile).toBe('Connected');
});

test('a microphone that a call has silenced says so, and a phone that wants a touch afterwards asks for it', async () => {
  playHabit(loseSoundToCalls);
  const item = { instance: gate, type: KZWEB2.associationType.audioInput, isStatusOnly: false };
  // State and messages are compared together, so a question that comes too early, during the call,
  // fails the test as well.
  const look = async () => {
    await pass(500);
    return [describeItem({ ...item, panelGroup: 'live' }).state, ...getMessages()];
  };
  lock(false);
  PanelActions.setAudioInput({ id: 'live', audioDevice: gate });
  await listen(gate);
  await expect.poll(look).toEqual(['Connected']);
  await beginCall();
  await expect.poll(look).toEqual(['No sound']);
  // The phone gives the sound back only after a touch. Until then the microphone still says "No
  // sound", now with the question beside it.
  endCall('locked');
  await expect.poll(look).toEqual(['No sound', 'Permission required to play audio']);
  await userEvent.click(document.body);
  await expect.poll(look).toEqual(['Connected']);
});

test('nobody listens to the site from their pocket, also where it was left by sharing something', async () => {
  const phone = startFakePhone();
  lock(false);
  await listen(gate);
  // While something is shared, leaving the app doesn't count as a pause elsewhere. Listening has
  // to stop all the same, and goes on when the user returns.
  ApplicationActions.setSharingState(true);
  phone.pause();
  expect(AudioPlaybackController.isActive()).toBe(false);
  phone.resume();
  expect(AudioPlaybackController.isActive()).toBe(true);
});

test('a reset ends listening and keeps what the device can do', async () => {
  lock(false);
  await listen(gate);
  expect(HostDeviceStore.getAudioPlaybackActive()).toBe(true);
  ApplicationActions.resetAllData();
  expect(HostDeviceStore.getAudioPlaybackActive()).toBe(false);
  // What was wanted is gone, but what was learned of the device stays, such as the `lock(false)`
  // from the beginning. A reset doesn't change what the browser permits.
  expect(HostDeviceStore.getState()).toMatchObject({
    isPlaybackSupported: true,
    isInteractionRequired: false,
  });
});
