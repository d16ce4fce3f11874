/*
 * Checks the corner menu of live video from the devices of a panel group to what the user can
 * press. Two tests change the devices while the menu is open, one reads the offers directly from
 * `ActionMenuStore`, and one presses to talk with a simulated finger. All share three audio
 * devices on two recorders, made anew before each test together with recycled stores.
 */
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { finger, middleOf } from '../../../../../test/browser/finger';
import { connectRecorder, listRecorder } from '../../../../../test/browser/knownRecorders';
import { render } from '../../../../../test/browser/render';
import * as KZWEB2 from '../../../api-v2';
import HostDeviceActions from '../../actions/HostDeviceActions';
import PanelActions from '../../actions/PanelActions';
import ServerActions from '../../actions/ServerActions';
import { appFlux } from '../../libs/appFlux';
import { runLater } from '../../libs/flux/runLater';
import ActionMenuStore from '../../stores/ActionMenuStore';
import { Permission } from '../../types/Permission';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { LiveActionMenuContainer } from './LiveActionMenuContainer';
import { LivePanelActionMenuManager } from './LivePanelActionMenuManager';

let gate: KZWEB2.AudioDevice;
let yard: KZWEB2.AudioDevice;
let gatehouse: KZWEB2.AudioDevice;

// The stores are recycled before the phone is declared able to play and capture sound, since
// `HostDeviceStore` is among them and holds both answers.
beforeEach(() => {
  const { server } = connectRecorder(Permission.live.twoWayAudio);
  gate = new KZWEB2.AudioDevice(server, '1', 'Gate', true, true);
  yard = new KZWEB2.AudioDevice(server, '2', 'Yard', true, false, true, 0, 8000);
  // This device has the same id as the yard, but another recorder, so the id alone does not tell
  // the two apart.
  const { server: other } = listRecorder(server.service, '2');
  gatehouse = new KZWEB2.AudioDevice(other, '2', 'Gatehouse', true, false, true);
  appFlux.recycle('PanelStore', 'HostDeviceStore', 'ActionMenuStore');
  HostDeviceActions.audioPlaybackSupported(true);
  HostDeviceActions.audioCaptureSupported(true);
});

/** What each panel group offers, once its follower has heard of the last change, and the deferred actions have run. */
async function listOffers() {
  // The order matters: the follower defers its actions only when it runs, so waiting for deferred
  // work has to begin after it.
  await Promise.resolve();
  await new Promise<void>((resolve) => runLater(resolve));
  const titlesOf = (id: string) =>
    ActionMenuStore.getItems(id)?.map(({ title, content }) => `${title}: ${content}`) ?? [];
  return { live: titlesOf('live'), videoPush: titlesOf('videoPush') };
}

test('the live page offers to end its sound, until there is none', async () => {
  PanelActions.setAudioInput({ id: 'live', audioDevice: gate });
  render(<LiveActionMenuContainer panelGroup="live" />);
  await userEvent.click(page.getByRole('button', { name: 'Actions' }));
  // Changes no device, so the action is not offered again. The open ring gets the words from the
  // `status` function of the item, which is the selected one as the first in the ring.
  HostDeviceActions.noteSilence({ device: gate, isSilent: true });
  await expect.element(page.getByText('No sound')).toBeVisible();
  await userEvent.click(page.getByRole('button', { name: 'Disconnect Audio: Gate' }));
  // No button at all: without actions the corner button goes as well as the ring.
  await expect.element(page.getByRole('button')).not.toBeInTheDocument();
});

test('the actions of each panel group follow its devices, and what the phone can do', async () => {
  const hear = ['Disconnect Audio: Gate'];
  const talk = ['Press to talk: Yard', 'Disconnect Microphone: Yard'];
  // Each row is a change, then the offers expected of `live` and of `videoPush`. The rows build on
  // each other. After `live` is unregistered, removing its output leaves its two talk actions in
  // place; registering it again reads the devices afresh and clears them.
  const steps = [
    [() => PanelActions.setAudioInput({ id: 'live', audioDevice: gate }), hear, []],
    [() => PanelActions.setAudioOutput({ id: 'videoPush', audioDevice: yard }), hear, talk],
    [() => PanelActions.setAudioOutput({ id: 'live', audioDevice: yard }), [...hear, ...talk], talk],
    // The recorder of this one lets nobody talk.
    [() => PanelActions.setAudioOutput({ id: 'live', audioDevice: gatehouse }), hear, talk],
    [() => PanelActions.setAudioOutput({ id: 'live', audioDevice: yard }), [...hear, ...talk], talk],
    [() => HostDeviceActions.audioCaptureSupported(false), hear, []],
    [() => HostDeviceActions.audioCaptureSupported(true), [...hear, ...talk], talk],
    [() => PanelActions.removeAudioInput('live'), talk, talk],
    [() => LivePanelActionMenuManager.unregisterPanelGroup('live'), talk, talk],
    [() => PanelActions.removeAudioOutput('live'), talk, talk],
    [() => LivePanelActionMenuManager.registerPanelGroup('live'), [], talk],
  ] as const;

  for (const id of ['live', 'videoPush']) {
    LivePanelActionMenuManager.registerPanelGroup(id);
    // The manager outlives the test, so a group left registered would go on following the stores
    // in the next one, also after a failure here.
    onTestFinished(() => LivePanelActionMenuManager.unregisterPanelGroup(id));
  }
  for (const [index, [act, live, videoPush]] of steps.entries()) {
    act();
    expect(await listOffers(), `step ${index}`).toEqual({ live, videoPush });
  }
});

test('where two shops have an intercom of one name and id, the menu says which one hears the user', async () => {
  const { live } = Permission;
  // Both recorders need the permission and a login, or talking would not be offered for one of
  // them and there would be nothing to compare.
  const [near, far] = [gate.server, gatehouse.server].map((server) => {
    server.setUserGroup(
      new KZWEB2.UserGroup('', 0, new KZWEB2.UserGroupPermissions([live.base, live.twoWayAudio])),
    );
    ServerActions.performLoginSuccess(server, ServerLoginTypes.none);
    return new KZWEB2.AudioDevice(server, '1', 'Intercom', true, false, true);
  }) as [KZWEB2.AudioDevice, KZWEB2.AudioDevice];
  PanelActions.setAudioOutput({ id: 'live', audioDevice: near });
  render(<LiveActionMenuContainer panelGroup="live" />);
  await userEvent.click(page.getByRole('button', { name: 'Actions' }));
  const talkNear = page.getByRole('button', { name: 'Press to talk: Recorder 1 - Intercom' });
  await expect.element(talkNear).toBeEnabled();

  // The menu stays open during the change, so it has to show the new action beside the old one
  // instead of putting it in the same place.
  PanelActions.setAudioOutput({ id: 'live', audioDevice: far });
  await expect
    .element(page.getByRole('button', { name: 'Press to talk: Recorder 2 - Intercom' }))
    .toBeEnabled();
  await expect.element(talkNear).toBeDisabled(); // where a finger may be on its way to it
});

test('the microphone is open while a finger presses to talk, wherever it slides', async () => {
  const phone = startFakePhone();
  PanelActions.setAudioOutput({ id: 'live', audioDevice: yard });
  render(<LiveActionMenuContainer panelGroup="live" />);
  await userEvent.click(page.getByRole('button', { name: 'Actions' }));
  // Measured before the press, so that the later move is relative to where the finger went down.
  const { x, y } = middleOf(page.getByRole('button', { name: 'Press to talk: Yard' }).element());
  expect(phone.openInputs.size).toBe(0);
  await finger.down({ x, y });
  // Polled, since the microphone opens some time after the press. The checks after the move and
  // the release do not wait: it must still be open, and then already closed.
  await expect.poll(() => phone.openInputs.size).toBe(1);
  await finger.move({ x: x - 100, y: y - 100 });
  expect(phone.openInputs.size).toBe(1);
  await finger.up();
  expect(phone.openInputs.size).toBe(0);
});
