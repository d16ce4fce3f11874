/*
 * Runs one table of cases against the page in a real browser. Each case fills the stores with two
 * recorders, sets a selection, taps one button and answers the question if one is expected. It
 * then reads the selection and the current page back from the stores, since the page keeps no
 * choice of its own.
 */
import { beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { addService } from '../../../../../test/browser/addService';
import { listRecorder } from '../../../../../test/browser/knownRecorders';
import { render } from '../../../../../test/browser/render';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import HostDeviceActions from '../../actions/HostDeviceActions';
import SearchSelectionActions from '../../actions/SearchSelectionActions';
import ServerActions from '../../actions/ServerActions';
import { MessageDialog } from '../../common/components/MessageDialog';
import ApplicationStore from '../../stores/ApplicationStore';
import SearchSelectionStore from '../../stores/SearchSelectionStore';
import { AudioDevice } from '../../types/AudioDevice';
import { SearchAudioDevicesPage } from './SearchAudioDevicesPage';

// The stores outlive a single case, so each case begins with emptied ones.
beforeEach(() => {
  ApplicationActions.resetAllData();
  HostDeviceActions.audioPlaybackSupported(true);
});

/**
 * Only a part of each message is given, which is enough because toHaveTextContent looks for a
 * given string within the text.
 */
const sameServer = 'Would you like to deselect your current search selections and select this device?';
const onlyOne = 'Only one audio device can be searched at a time.';

// Gate and Yard are devices of the first recorder, Pier is one of the second. The order of names
// counts: from Gate and Camera 1, a Yes for Yard first reduces the selection to Camera 1 and then
// appends Yard.
test.each<{ chosen: string[]; tap: string; question?: string; answer?: 'Yes' | 'No'; left: string[] }>([
  { chosen: ['Camera 1'], tap: 'Gate', left: ['Camera 1', 'Gate'] },
  { chosen: ['Camera 1', 'Gate'], tap: 'Gate', left: ['Camera 1'] },
  { chosen: ['Camera 1', 'Gate'], tap: 'Stop listening', left: ['Camera 1'] },
  { chosen: ['Gate', 'Camera 1'], tap: 'Remove Audio Input', left: ['Camera 1'] },
  {
    chosen: ['Gate', 'Camera 1'],
    tap: 'Yard',
    question: onlyOne,
    answer: 'Yes',
    left: ['Camera 1', 'Yard'],
  },
  { chosen: ['Gate', 'Camera 1'], tap: 'Yard', question: onlyOne, answer: 'No', left: ['Gate', 'Camera 1'] },
  { chosen: ['Camera 1', 'Gate'], tap: 'Pier', question: sameServer, answer: 'Yes', left: ['Pier'] },
  { chosen: ['Camera 1'], tap: 'Pier', question: sameServer, answer: 'No', left: ['Camera 1'] },
])(
  'with $chosen, a tap on "$tap" answered by $answer leaves $left',
  async ({ chosen, tap, question, answer, left }) => {
    const service = addService('https://gate.example');
    const { server, camera } = listRecorder(service);
    const { server: other } = listRecorder(service, '2');
    const devices = [
      ...['Gate', 'Yard'].map((name) => new KZWEB2.AudioDevice(server, name, name, true)),
      new KZWEB2.AudioDevice(other, 'Pier', 'Pier', true),
    ];
    for (const device of devices) device.supportsInput = true;
    ServerActions.fetchAudioDevicesSuccess(server, devices.slice(0, 2));
    ServerActions.fetchAudioDevicesSuccess(other, devices.slice(2));
    const known = [camera(1), ...devices.map((device) => new AudioDevice(device))];
    // A name that matches nothing known is dropped silently, so the names in the table must be
    // exactly those of the items above.
    SearchSelectionActions.setItems(chosen.flatMap((name) => known.find((item) => item.name === name) ?? []));
    // Goes through the set-up page first, as that is where a settled choice leads back to.
    ApplicationActions.changePage('searchSelection');
    ApplicationActions.changePage('searchAudioDevices');
    const { container } = render(
      <>
        <SearchAudioDevicesPage />
        <MessageDialog />
      </>,
    );
    container.style.cssText = 'position: fixed; inset: 0';

    await page.getByRole('button', { name: tap, exact: true }).click();
    // Cases without a question skip this, and their tap must take effect at once.
    if (question && answer) {
      await expect.element(page.getByRole('dialog')).toHaveTextContent(question);
      await page.getByRole('button', { name: answer }).click();
    }
    expect(SearchSelectionStore.getItems().map(({ name }) => name)).toEqual(left);
    const { pageId } = ApplicationStore.getCurrentPageInfo();
    // Only a No keeps the user on the page. Where nothing was asked, answer is undefined and the
    // set-up page is expected.
    expect(pageId).toBe(answer === 'No' ? 'searchAudioDevices' : 'searchSelection');
  },
);
