/*
 * Shows the list of audio devices and single rows of it. The list is given only its selection as a
 * prop; the devices themselves, and whether sound can be played and captured, are sent by
 * `useSite` through actions. The rows need none of that, since each is handed its own device.
 */
import { useEffect } from 'react';
import HostDeviceActions from '../../ovra.app.bundle/actions/HostDeviceActions';
import ServerActions from '../../ovra.app.bundle/actions/ServerActions';
import { AudioDeviceErrorItem } from '../../ovra.app.bundle/lists/audiodevices/AudioDeviceErrorItem';
import { AudioDeviceListItem } from '../../ovra.app.bundle/lists/audiodevices/AudioDeviceListItem';
import { AudioDevicesList } from '../../ovra.app.bundle/lists/audiodevices/AudioDevicesList';
import { AudioDevice } from '../../ovra.app.bundle/types/AudioDevice';
import { AwkwardSamples } from '../AwkwardSamples';
import type { Exhibit } from '../Exhibit';
import { Sample } from '../Sample';
import { Samples } from '../Samples';
import { createAudioDevice, server } from '../sampleSite';

/**
 * Taps change nothing, so each sample keeps the selection that it is named for.
 */
const ignore = () => {};

/**
 * The three devices cover input alone, output alone and both. They are made once, outside the
 * component, so that the list, the selection and the rows refer to the same ones at each drawing.
 */
const microphone = createAudioDevice('Reception', { supportsInput: true });
const speaker = createAudioDevice('Yard Speaker', { supportsOutput: true });
const intercom = createAudioDevice('Gate Intercom', { supportsInput: true, supportsOutput: true });
/**
 * Wraps the very `microphone` that `useSite` announces, so what is selected is also among the
 * devices sent. The action takes the bare devices, while the selection and the rows take the
 * wrapped ones.
 */
const listened = [new AudioDevice(microphone)];

function useSite() {
  // Sent from an effect, not while drawing, since a change in a store may make other components
  // draw. The empty list limits it to the mounting, and nothing is taken back when the exhibit
  // goes.
  useEffect(() => {
    HostDeviceActions.audioPlaybackSupported(true);
    HostDeviceActions.audioCaptureSupported(true);
    ServerActions.fetchAudioDevicesSuccess(server, [microphone, speaker, intercom]);
  }, []);
}

function Show() {
  useSite();
  return (
    <>
      <Samples title="List of audio devices">
        <Sample name="With one that is listened to">
          <AudioDevicesList
            id="audio-exhibit"
            displayInput
            displayOutput
            selectedInputs={listened}
            onItemTap={ignore}
            onClearTap={ignore}
          />
        </Sample>
      </Samples>
      <Samples title="Row of an audio device">
        <Sample name="To listen to and to talk to at the same time">
          <AudioDeviceListItem
            audioDevice={new AudioDevice(intercom)}
            selectedInput
            selectedOutput
            deviceCaptureSupported
            onTap={ignore}
          />
        </Sample>
        <Sample name="None, on a device without sound">
          <AudioDeviceErrorItem total={0} />
        </Sample>
        <AwkwardSamples>
          {(name) => (
            <AudioDeviceListItem
              audioDevice={new AudioDevice(createAudioDevice(name, { supportsInput: true }))}
              selectedInput
              onTap={ignore}
            />
          )}
        </AwkwardSamples>
      </Samples>
    </>
  );
}

export default { title: 'Audio devices', Show } satisfies Exhibit;
