import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from '../../../../../test/browser/render';
import * as KZWEB2 from '../../../api-v2';
import HostDeviceActions from '../../actions/HostDeviceActions';
import PanelActions from '../../actions/PanelActions';
import { appFlux } from '../../libs/appFlux';
import { runLater } from '../../libs/flux/runLater';
import ActionMenuStore from '../../stores/ActionMenuStore';
import { AudioCaptureController } from '../../utils/audio/AudioCaptureController';
import { LiveActionMenuContainer } from './LiveActionMenuContainer';
import { LivePanelActionMenuManager } from './LivePanelActionMenuManager';

const server = new KZWEB2.Server(new KZWEB2.Service('http://depot.example/'), '1');
const gate = new KZWEB2.AudioDevice(server, '1', 'Gate');
const yard = new KZWEB2.AudioDevice(server, '2', 'Yard');

beforeEach(() => {
  appFlux.recycle('PanelStore', 'HostDeviceStore', 'ActionMenuStore');
  HostDeviceActions.audioPlaybackSupported(true);
  HostDeviceActions.audioCaptureSupported(true);
});

/** What each panel group offers, once the deferred actions have run. */
async function listOffers() {
  await new Promise<void>((resolve) => runLater(resolve));
  const titlesOf = (id: string) =>
    ActionMenuStore.getItems(id)?.map(({ title, content }) => `${title}: ${content}`) ?? [];
  return { live: titlesOf('live'), videoPush: titlesOf('videoPush') };
}

test('the live page offers to end its sound, until there is none', async () => {
  PanelActions.setAudioInput({ id: 'live', audioDevice: gate });
  render(<LiveActionMenuContainer panelGroup="live" />);
  await userEvent.click(page.getByRole('button', { name: 'Actions' }));
  await userEvent.click(page.getByRole('button', { name: 'Disconnect Audio: Gate' }));
  await expect.element(page.getByRole('button')).not.toBeInTheDocument();
});

test('the actions of each panel group follow its devices, and what the phone can do', async () => {
  const hear = ['Disconnect Audio: Gate'];
  const talk = ['Press to talk: Yard', 'Disconnect Microphone: Yard'];
  const steps = [
    [() => PanelActions.setAudioInput({ id: 'live', audioDevice: gate }), hear, []],
    [() => PanelActions.setAudioOutput({ id: 'videoPush', audioDevice: yard }), hear, talk],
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
    onTestFinished(() => LivePanelActionMenuManager.unregisterPanelGroup(id));
  }
  for (const [index, [act, live, videoPush]] of steps.entries()) {
    act();
    expect(await listOffers(), `step ${index}`).toEqual({ live, videoPush });
  }
});

test('whoever presses to talk talks to the device of the panel group, until the press ends', async () => {
  const calls = vi.spyOn(AudioCaptureController, 'setDevice');
  const stop = vi.spyOn(AudioCaptureController, 'stopAudioCapture');
  onTestFinished(() => void vi.restoreAllMocks());
  PanelActions.setAudioOutput({ id: 'live', audioDevice: yard });
  render(<LiveActionMenuContainer panelGroup="live" />);
  await userEvent.click(page.getByRole('button', { name: 'Actions' }));
  await userEvent.click(page.getByRole('button', { name: 'Press to talk: Yard' }));
  expect(calls.mock.calls).toEqual([[yard]]);
  expect(stop).toHaveBeenCalledOnce();
});
