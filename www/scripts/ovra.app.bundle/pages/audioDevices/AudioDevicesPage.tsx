/*
 * Lists audio devices and ties the list to the live panel group. The input and output of that
 * group come from the store and are marked as selected; a tap on a marked one goes to the
 * disconnect handlers, which empty the group, and the store then takes the mark away. A tap on an
 * item opens the page of that device instead.
 */
import ApplicationActions from '../../actions/ApplicationActions';
import AudioDevicePageActions from '../../actions/AudioDevicePageActions';
import PanelActions from '../../actions/PanelActions';
import { Page } from '../../common/components/page/Page';
import { PageTypes } from '../../libs/PageTypes';
import { useStores } from '../../libs/useStores';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { AudioDevicesList } from '../../lists/audiodevices/AudioDevicesList';
import PanelStore from '../../stores/PanelStore';
import { AudioDevice } from '../../types/AudioDevice';
import { AudioDevicesToolbar } from './AudioDevicesToolbar';

const { live } = PanelGroupTypes;

const LIST_ID = 'audio-devices-page-list';

/** The microphones and speakers of the site. It marks those of the live page, and disconnects them. */
export function AudioDevicesPage() {
  const input = useStores(() => PanelStore.getAudioInput(live));
  const output = useStores(() => PanelStore.getAudioOutput(live));
  return (
    <Page pageName="audio-devices-page" header={<AudioDevicesToolbar id={LIST_ID} />}>
      <AudioDevicesList
        id={LIST_ID}
        displayInput
        displayOutput
        selectedInputs={input && [new AudioDevice(input)]}
        selectedOutputs={output && [new AudioDevice(output)]}
        onItemTap={openDevice}
        onSelectedInputTap={disconnectInput}
        onSelectedOutputTap={disconnectOutput}
      />
    </Page>
  );
}

function openDevice({ source }: AudioDevice): void {
  // The target must be set first, because the device page reads it from its store as soon as it
  // renders.
  AudioDevicePageActions.setTargetDevice(source);
  ApplicationActions.changePage(PageTypes.audioDevice);
}

const disconnectInput = () => PanelActions.removeAudioInput(live);
const disconnectOutput = () => PanelActions.removeAudioOutput(live);
