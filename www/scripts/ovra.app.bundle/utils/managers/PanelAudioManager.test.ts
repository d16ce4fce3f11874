/*
 * Checks which sound `PanelAudioManager` starts and stops as pages, inputs and device lists
 * change. The playback controller's `play`, `stop` and `unlock` are replaced, and the first two
 * write what they were asked to do into `calls`. A test acts on the real stores and then awaits
 * `takeCalls`, which lets the manager's timer run and hands over the calls since the last look.
 * The replacements also keep `activeRequest` up to date, because the manager decides by it whether
 * its sound still plays.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { passTime, stopClock } from '../../../../../test/browser/stopClock';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import HostDeviceActions from '../../actions/HostDeviceActions';
import PanelActions from '../../actions/PanelActions';
import ServerActions from '../../actions/ServerActions';
import { appFlux } from '../../libs/appFlux';
import { AudioPlaybackController } from '../../libs/audio/AudioPlaybackController';
import { AudioRequest, AudioRequestSource } from '../../libs/audio/AudioRequest';
import { runLater } from '../../libs/flux/runLater';
import PanelStore from '../../stores/PanelStore';
import { PanelAudioManager } from './PanelAudioManager';

const server = new KZWEB2.Server(new KZWEB2.Service('http://depot.example/'), '1');
/**
 * The id tells microphones apart, while the name only shows in `calls` which object was played.
 * Two objects with the same id and frequency are thus the same input to the manager.
 */
const microphone = (id: string, name: string, enabled = true) =>
  new KZWEB2.AudioDevice(server, id, name, enabled, true, false, undefined, 8000);
const gate = microphone('1', 'Gate');
const yard = microphone('2', 'Yard');

const { changePage } = ApplicationActions;
const listenTo = (audioDevice: KZWEB2.AudioDevice, id = 'live') =>
  PanelActions.setAudioInput({ id, audioDevice });

let manager: PanelAudioManager;
let calls: string[] = [];

beforeEach(() => {
  // Comes before the manager is made, since it reads the current page and subscribes to the stores
  // in its constructor.
  appFlux.recycle('ApplicationStore', 'PanelStore', 'HostDeviceStore');
  HostDeviceActions.audioPlaybackSupported(true);
  HostDeviceActions.audioPlaybackRequiresUserInteraction(false);
  HostDeviceActions.audioCaptureSupported(true);
  // With the clock stopped, the manager's timer waits for `passTime`, so several actions in a row
  // lead to one update.
  stopClock();
  calls = [];
  vi.spyOn(AudioPlaybackController, 'play').mockImplementation((request) => {
    const { device } = request.source;
    // Were this left out, the manager would take its sound for missing and ask for it again at
    // each change of the panels. A device that can't be played leaves it undefined, which is how
    // the manager knows to try later.
    AudioPlaybackController.activeRequest = AudioPlaybackController.canPlay(device) ? request : undefined;
    calls.push(AudioPlaybackController.activeRequest ? device.name : `${device.name} can't be heard`);
    return AudioPlaybackController.activeRequest !== undefined;
  });
  vi.spyOn(AudioPlaybackController, 'stop').mockImplementation(() => {
    AudioPlaybackController.activeRequest = undefined;
    calls.push('stop');
  });
  vi.spyOn(AudioPlaybackController, 'unlock').mockImplementation(() => undefined);
  manager = new PanelAudioManager();
  changePage('live');
  onTestFinished(() => {
    manager.cleanup();
    vi.restoreAllMocks();
    // Restoring the spies doesn't reset this property, and the next test would begin with a sound
    // that seems to play.
    AudioPlaybackController.activeRequest = undefined;
  });
});

/** What the device has been asked to do since the last look. */
async function takeCalls(): Promise<string[]> {
  // Runs the manager's timer first, and then waits for what was put off with `runLater`.
  passTime(0);
  await new Promise<void>((resolve) => runLater(resolve));
  // Empties the list as it returns it, so that each step is judged by its own calls.
  return calls.splice(0);
}

// The second Yard has the id of the first and so starts nothing, but the store keeps the new
// object, which is played on the way back to the live page. The search page stops the sound
// although its group has an input, as its live input is ignored.
test('the input of the page on screen is played', async () => {
  const steps = [
    [() => listenTo(gate), ['Gate']],
    [() => PanelActions.setPlaybackSpeed('live', 0), []],
    [() => listenTo(yard), ['Yard']],
    [() => listenTo(microphone('2', 'Yard, listed anew')), []],
    [() => listenTo(gate, 'search'), []],
    [() => changePage('configuration'), ['stop']],
    [() => changePage('live'), ['Yard, listed anew']],
    [() => changePage('search'), ['stop']],
    [() => changePage('live'), ['Yard, listed anew']],
    [() => PanelActions.removeAudioInput('live'), ['stop']],
  ] as const;
  for (const [index, [act, expected]] of steps.entries()) {
    act();
    expect(await takeCalls(), `step ${index}`).toEqual(expected);
  }
});

// The first request is refused and leaves nothing active. Later changes ask again only if the
// device can be played, so the list that still has it switched off causes no second attempt, and
// the one that has it switched on does.
test('a microphone that was switched off when it was chosen is heard once its recorder has switched it on', async () => {
  const steps = [
    [() => listenTo(microphone('1', 'Gate', false)), ["Gate can't be heard"]],
    [() => PanelActions.setPlaybackSpeed('live', 0), []],
    [() => ServerActions.fetchAudioDevicesSuccess(server, [microphone('1', 'Gate', false)]), []],
    [() => ServerActions.fetchAudioDevicesSuccess(server, [gate]), ['Gate']],
    [() => PanelActions.setPlaybackSpeed('live', 1), []],
  ] as const;
  for (const [index, [act, expected]] of steps.entries()) {
    act();
    expect(await takeCalls(), `step ${index}`).toEqual(expected);
  }
});

test('a microphone whose frequency has been changed goes on at its new pitch', async () => {
  listenTo(gate);
  await takeCalls();
  // The id is the same, but 16000 in place of 8000 makes it another input to the manager, which
  // therefore starts it anew.
  const retuned = microphone('1', 'Gate, retuned');
  retuned.frequency = 16_000;
  ServerActions.fetchAudioDevicesSuccess(server, [retuned]);
  expect(await takeCalls()).toEqual(['Gate, retuned']);
});

test('sound that somebody else has ended comes back, since the page still wants it', async () => {
  listenTo(gate);
  await takeCalls();
  HostDeviceActions.audioPlaybackActive({ active: false });
  // Any change of the panels would do: it makes the manager compare its own request with the
  // active one. They differ after the stop, so it asks again.
  PanelActions.setPlaybackSpeed('live', 0);
  expect(await takeCalls()).toEqual(['stop', 'Gate']);
});

test('sound stops with the video when nobody has touched the device for long, and comes back with it', async () => {
  listenTo(gate);
  await takeCalls();
  const isHeardWhile = async (isHeld: boolean) => {
    PanelActions.holdPlayback(isHeld);
    await takeCalls();
    // Asks the controller and not `calls`, since the manager hands a hold to `pause` and `resume`,
    // which are not replaced here.
    return AudioPlaybackController.isActive();
  };
  expect([await isHeardWhile(true), await isHeardWhile(false)]).toEqual([false, true]);
});

test('a page that plays sound of its own keeps it', async () => {
  listenTo(gate);
  await takeCalls();
  changePage('search');
  const recorded = new AudioRequest(new AudioRequestSource(yard, new KZWEB2.Search('0x5', [yard])));
  // Announced before the manager's timer runs. By then the active request is no longer the
  // manager's own, so it gives up Gate without a stop that would end the recording's sound.
  HostDeviceActions.audioPlaybackActive({ active: true, request: recorded });
  expect(await takeCalls()).toEqual(['Yard']);
});

// The input is dropped only if all four conditions hold; each further row turns one of them round
// and keeps Gate.
test.each([
  { isSupported: true, isLocked: true, isOn: true, isTouched: true, kept: undefined },
  { isSupported: true, isLocked: true, isOn: true, isTouched: false, kept: 'Gate' }, // nobody was there to permit it
  { isSupported: true, isLocked: true, isOn: false, isTouched: true, kept: 'Gate' }, // nobody was asked to
  { isSupported: true, isLocked: false, isOn: true, isTouched: true, kept: 'Gate' },
  { isSupported: false, isLocked: true, isOn: true, isTouched: true, kept: 'Gate' },
])(
  'a page that is left keeps the input $kept; sound supported $isSupported, locked $isLocked, microphone on $isOn, page touched $isTouched',
  async (given) => {
    // Replaces what the browser tells about taps, as a test can't count on a real one.
    const activation = { hasBeenActive: given.isTouched, isActive: false };
    vi.spyOn(Navigator.prototype, 'userActivation', 'get').mockReturnValue(activation);
    listenTo(microphone('1', 'Gate', given.isOn));
    await takeCalls();
    // Set only after the input was asked for, so that they matter just for the moment in which the
    // page is left.
    HostDeviceActions.audioPlaybackSupported(given.isSupported);
    HostDeviceActions.audioPlaybackRequiresUserInteraction(given.isLocked);
    changePage('configuration');
    // The refusal is deferred, so the store has it only after this.
    await takeCalls();
    expect(PanelStore.getAudioInput('live')?.name).toBe(given.kept);
  },
);

// The first input has already set the timer, which the clean-up must clear; the second shows that
// the panels are no longer listened to.
test('nothing starts after the clean-up', async () => {
  listenTo(gate);
  manager.cleanup();
  listenTo(yard);
  expect(await takeCalls()).toEqual([]);
});
