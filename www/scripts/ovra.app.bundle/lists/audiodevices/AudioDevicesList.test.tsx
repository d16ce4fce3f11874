/*
 * Renders the list of audio devices in a browser and checks which rows it offers and where taps
 * end up. What is listed depends on the list's id, the directions it displays, the sound the host
 * supports, the user's permissions and the devices themselves. Each test connects a recorder,
 * feeds its devices in through the same action as a successful fetch, and then renders.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { finger } from '../../../../../test/browser/finger';
import { connectRecorder } from '../../../../../test/browser/knownRecorders';
import { render } from '../../../../../test/browser/render';
import * as KZWEB2 from '../../../api-v2';
import HostDeviceActions from '../../actions/HostDeviceActions';
import ServerActions from '../../actions/ServerActions';
import { AudioDevice } from '../../types/AudioDevice';
import { Permission } from '../../types/Permission';
import { AudioDevicesList } from './AudioDevicesList';
import { SEARCH_LIST } from './audioDeviceRows';

const supportSound = (playback: boolean, capture: boolean) => {
  HostDeviceActions.audioPlaybackSupported(playback);
  HostDeviceActions.audioCaptureSupported(capture);
};

beforeEach(() => {
  supportSound(true, true);
  // The support is set through shared actions, so it would otherwise carry over into the next
  // test.
  onTestFinished(() => supportSound(false, false));
});

/** A recorder with a microphone, a speaker and an intercom, and a microphone that serves recorded sound alone. */
function listDevices({ mayTalk = true } = {}) {
  const { server } = connectRecorder(
    Permission.search.base,
    mayTalk ? Permission.live.twoWayAudio : Permission.live.base,
  );
  // The name is passed twice, and the given fields are laid over the new object afterwards.
  const create = (name: string, fields: Partial<KZWEB2.AudioDevice>) =>
    Object.assign(new KZWEB2.AudioDevice(server, name, name, true), fields);
  const devices = {
    microphone: create('Reception', { supportsInput: true }),
    speaker: create('Yard', { supportsOutput: true }),
    intercom: create('Gate', { supportsInput: true, supportsOutput: true }),
    recorded: create('Archive', { supportsInput: true, isSearchOnly: true }),
    disabled: create('Attic', { supportsInput: true, enabled: false }),
  };
  ServerActions.fetchAudioDevicesSuccess(server, Object.values(devices));
  // Returned so that a test can compare the very objects with the `source` of the devices that a
  // tap reports.
  return devices;
}

/**
 * Exact, so that a name doesn't also match a longer label that contains it.
 */
const row = (name: string) => page.getByRole('button', { name, exact: true });
const live = 'audio-devices-page-list';

// Yard can only be talked to, so it goes without capture or without `output`. Reception can only
// be listened to, so it goes without playback. Gate stays as long as one direction is left.
// Archive appears in the search list alone, and Attic, being disabled, in none. In the last case
// there is no playback and talking isn't displayed, so nothing remains.
test.each([
  {
    id: live,
    playback: true,
    capture: true,
    input: true,
    output: true,
    names: ['Reception', 'Yard', 'Gate'],
  },
  { id: live, playback: true, capture: false, input: true, output: true, names: ['Reception', 'Gate'] },
  { id: live, playback: false, capture: true, input: true, output: true, names: ['Yard', 'Gate'] },
  {
    id: 'edited view',
    playback: true,
    capture: true,
    input: true,
    output: false,
    names: ['Reception', 'Gate'],
  },
  {
    id: SEARCH_LIST,
    playback: true,
    capture: true,
    input: true,
    output: false,
    names: ['Reception', 'Gate', 'Archive'],
  },
  { id: SEARCH_LIST, playback: false, capture: true, input: true, output: false, names: [] },
])('$id lists $names (playback $playback, capture $capture)', async ({ id, names, ...can }) => {
  listDevices();
  // Replaces the full support that `beforeEach` has set, before the list is rendered for the first
  // time.
  supportSound(can.playback, can.capture);
  render(
    <AudioDevicesList id={id} displayInput={can.input} displayOutput={can.output} onItemTap={() => {}} />,
  );
  // The number of rows rules out extra ones, and the loop then finds each name. The order isn't
  // checked.
  await expect.poll(() => page.getByRole('listitem').elements()).toHaveLength(names.length);
  for (const name of names) await expect.element(row(name)).toBeVisible();
});

test('whoever may not talk finds only what they can listen to', async () => {
  listDevices({ mayTalk: false });
  render(<AudioDevicesList id={live} displayInput displayOutput onItemTap={() => {}} />);
  // Waits for a row that must be there first; otherwise Yard could be missing merely because
  // nothing has been rendered yet.
  await expect.element(row('Gate')).toBeVisible();
  await expect.element(row('Yard')).not.toBeInTheDocument();
});

test('a tap counts once wherever it meets the row, and a button in the row keeps its own', async () => {
  const { microphone, intercom } = listDevices();
  const [onItemTap, onSelectedInputTap, onClearTap] = [vi.fn(), vi.fn(), vi.fn()];
  render(
    <AudioDevicesList
      id="audio"
      displayInput
      displayOutput
      selectedInputs={[new AudioDevice(microphone)]}
      onItemTap={onItemTap}
      onSelectedInputTap={onSelectedInputTap}
      onClearTap={onClearTap}
    />,
  );
  await row('Gate').click();
  // The second tap lands near the button's corner instead of its middle.
  await row('Gate').click({ position: { x: 5, y: 5 } });
  const { left, top, height } = row('Gate').element().getBoundingClientRect();
  // A point 30 pixels to the left of the button, at the height of its lower edge: outside the
  // button, but still on the row.
  const icon = document.elementFromPoint(left - 30, top + height);
  if (!icon) throw new Error('There is no icon.');
  await finger.tap(icon);
  // Exactly three entries, so no tap is reported twice on its way through nested elements.
  await expect
    .poll(() => onItemTap.mock.calls.map(([device]) => device.source))
    .toEqual([intercom, intercom, intercom]);

  await page.getByRole('button', { name: 'Stop listening' }).click();
  await row('Remove Audio Input').click();
  // The first count is still 3: neither the button that stops listening nor the row that clears
  // the input also selects a device.
  expect([onItemTap, onSelectedInputTap, onClearTap].map(({ mock }) => mock.calls.length)).toEqual([3, 1, 1]);

  // A filter text that matches no device takes the clearing row away as well.
  await userEvent.fill(page.getByLabelText('Filter', { exact: true }), 'nowhere');
  await expect.element(row('Remove Audio Input')).not.toBeInTheDocument();
});
