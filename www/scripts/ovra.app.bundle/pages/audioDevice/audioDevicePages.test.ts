/*
 * Drives the audio device pages in a real browser against a demo web service, from the list of
 * devices to the page of one and on to live or search. Each test starts with openList, taps
 * buttons by their accessible names, then checks both what is on the screen and what the stores
 * and the playback controller hold. Most effects arrive later than the tap, through deferred
 * actions or answers of the service, so they are polled for; plain expectations follow only where
 * an earlier wait has settled the matter.
 */
import { beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { startDemo } from '../../../../../test/browser/demo';
import { nextAction } from '../../../../../test/browser/nextAction';
import { startApplication, withServices } from '../../../../../test/browser/startApplication';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import SearchActions, { type SearchRequest } from '../../actions/SearchActions';
import ServerActions from '../../actions/ServerActions';
import { AudioPlaybackController } from '../../libs/audio/AudioPlaybackController';
import { PageTypes } from '../../libs/PageTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import AssociationStore from '../../stores/AssociationStore';
import AudioDeviceStore from '../../stores/AudioDeviceStore';
import CameraStore from '../../stores/CameraStore';
import HostDeviceStore from '../../stores/HostDeviceStore';
import PanelStore from '../../stores/PanelStore';

/* The pages of the audio devices within the whole application, whose managers play the sound of all other pages. */

const { live, audioDevices } = PageTypes;
/**
 * An exact name also minds the case: "Listen" doesn't find "Listen in live", and "Stop Listening"
 * on the page of a device differs from "Stop listening" in the list.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
const title = (name: string) => page.getByRole('heading', { level: 1, name, exact: true });
/**
 * Undefined while no request is active, which is how the tests recognise silence.
 */
const getHeardDevice = () => AudioPlaybackController.activeRequest?.source.device.name;
const getPanelNames = (id: string) => PanelStore.getCameras(id).map(({ camera }) => camera.name);

/** The list of the devices of a demo web service. */
async function openList() {
  const demo = await startDemo({ recorders: ['depot'] });
  await startApplication({
    ...withServices({ url: demo.url }),
    application: { newAppDialogDismissed: true },
  });
  // The devices come from the recorder some time after the start, and the tests read the store
  // without waiting again.
  await expect.poll(() => AudioDeviceStore.getAllAudioDevices()).not.toHaveLength(0);
  ApplicationActions.changePage(live);
  ApplicationActions.changePage(audioDevices);
  return demo;
}

beforeEach(() => page.viewport(390, 844));

test('a device is heard from its page and no longer, until the live page takes it over', async () => {
  const demo = await openList();
  await button('Reception Intercom').click();
  await expect.element(title('Reception Intercom')).toBeVisible();
  await expect.poll(() => getPanelNames('audioAssociations')).toEqual(['Front Door', 'Reception']);
  await button('Listen').click();
  await expect.element(button('Stop Listening')).toBeVisible();
  await expect.poll(getHeardDevice).toBe('Reception Intercom');

  await button('Back').click();
  // Leaving the page removes its input by a deferred action, so the sound ends a little after the
  // tap.
  await expect.poll(HostDeviceStore.getAudioPlaybackActive).toBe(false);
  expect(getHeardDevice()).toBeUndefined();
  await expect.poll(() => getPanelNames('audioAssociations')).toEqual([]);
  // The default is evaluated only for an empty list, where it fails the test at once instead of
  // leaving server undefined.
  const [{ server } = expect.fail()] = AudioDeviceStore.getAllAudioDevices();
  const cameras = CameraStore.getSourceCameras(server, { disabled: true });
  await expect.poll(() => AssociationStore.getAssociations(server)).toHaveLength(cameras.length);
  const renewed = 2; // those that are shown
  const asked = await demo.requests(KZWEB2.urls.associationsCamera);
  // One request for each camera and one more for each of the two shown: with 6 cameras, 8 requests
  // would pass and 9 would not. This catches cameras being asked about again while others still
  // wait.
  expect(asked.length).toBeLessThanOrEqual(cameras.length + renewed);

  await button('Yard Microphone').click();
  await button('Listen').click();
  // The microphone takes no speech, so its page has no rows for talking.
  await expect.element(button('Talk in live')).not.toBeInTheDocument();
  await button('Listen in live').click();
  await expect.element(title('Live')).toBeVisible();
  await expect.element(button('Listen')).not.toBeInTheDocument();
  await expect.poll(getHeardDevice).toBe('Yard Microphone');

  ApplicationActions.changePage(audioDevices);
  // This is the button of the list, which marks the device that the live page listens to.
  await button('Stop listening').click();
  await expect.element(button('Stop listening')).not.toBeInTheDocument();
  expect(PanelStore.getAudioInput(live)).toBeUndefined();
  // Disconnecting must not count as a tap on the row, which would have opened the page of the
  // device.
  expect(ApplicationStore.getCurrentPageInfo().pageId).toBe(audioDevices);
});

test('a device is silent while the phone has put the application aside, and is heard again after that', async () => {
  await openList();
  await button('Yard Microphone').click();
  await button('Listen').click();
  await expect.poll(() => AudioPlaybackController.isActive()).toBe(true);
  // Sent by hand, as no phone is there to report that the application went to the background.
  document.dispatchEvent(new Event('pause'));
  await expect.poll(() => AudioPlaybackController.isActive()).toBe(false);
  document.dispatchEvent(new Event('resume'));
  await expect.poll(() => AudioPlaybackController.isActive()).toBe(true);
  expect(getHeardDevice()).toBe('Yard Microphone');
});

test('the page of a device says that no sound comes, until there is some', async () => {
  const demo = await openList();
  await button('Yard Microphone').click();
  // Set before the tap, so that the first request for sound fails already.
  await demo.answer(KZWEB2.urls.audio, { status: 500 });
  await button('Listen').click();
  await expect.element(button('Stop Listening')).toHaveAccessibleDescription('No sound');
  await demo.release(KZWEB2.urls.audio);
  // The description is the state text of the row, and it is empty once that text is gone.
  await expect.element(button('Stop Listening')).toHaveAccessibleDescription('');
});

test('a speaker hears the user for as long as a key is held on "Talk"', async () => {
  const demo = await openList();
  await button('Gate Speaker').click();
  await expect.element(button('Talk')).toBeVisible();
  await expect.element(button('Listen')).not.toBeInTheDocument();
  // Held as an element because its name turns into "Stop Talking" during the press. The focus
  // check at the end proves that the same button was kept, since a replaced one would have lost
  // the focus and the release of the key.
  const talk = button('Talk').element() as HTMLElement;
  talk.focus();
  // The > keeps the space bar down until the slash form below releases it.
  await userEvent.keyboard('{ >}');
  await expect.element(button('Stop Talking')).toBeVisible();
  await expect.poll(demo.talkBack).not.toHaveLength(0);
  await userEvent.keyboard('{/ }');
  await expect.element(button('Talk')).toBeVisible();
  expect(document.activeElement).toBe(talk);
  await expect.poll(() => PanelStore.getAudioOutput('audioAssociations')).toBeUndefined();
});

test('the last minutes of a device are searched for its sound alone', async () => {
  await openList();
  await button('Yard Microphone').click();
  await button('Search audio').click();
  // The wait begins before the tap, or the action could pass unnoticed.
  const searched = nextAction(SearchActions.getSearch);
  await button('5 minutes').click();
  const { items, start, end } = (await searched).payload as SearchRequest;
  expect(items.map(({ name }) => name)).toEqual(['Yard Microphone']);
  // Five minutes are 300 seconds, here in milliseconds, while the store below keeps seconds.
  expect(end.getTime() - start.getTime()).toBe(300_000);
  expect(ApplicationStore.getSearchDuration()).toBe(300);
  await expect.poll(() => ApplicationStore.getCurrentPageInfo().pageId).toBe(PageTypes.search);

  // Whoever chooses the span themselves does so for the next search of the live page as well.
  ApplicationActions.changePage(audioDevices);
  await button('Yard Microphone').click();
  await button('Custom').click();
  await expect.poll(() => ApplicationStore.getCurrentPageInfo().pageId).toBe(PageTypes.searchSelection);
  // Zero has replaced the 300 of the search before, so no fixed span remains selected.
  expect(ApplicationStore.getSearchDuration()).toBe(0);
});

test('the page of a device that its recorder lists no longer says so, until the device is back', async () => {
  await openList();
  await button('Yard Microphone').click();
  await expect.element(button('Listen')).toBeVisible();
  const [{ server } = expect.fail()] = AudioDeviceStore.getAllAudioDevices();
  const listed = AudioDeviceStore.getAudioDevices(server) ?? [];

  const others = listed.filter(({ name }) => name !== 'Yard Microphone');
  // Stands in for an answer of the recorder that leaves the device out.
  ServerActions.fetchAudioDevicesSuccess(server, others);
  await expect.element(page.getByText('It may have been removed')).toBeVisible();
  await expect.element(title('Yard Microphone')).toBeVisible();
  await expect.element(button('Listen')).not.toBeInTheDocument();
  ServerActions.fetchAudioDevicesSuccess(server, listed);
  await expect.element(button('Listen')).toBeVisible();
});
