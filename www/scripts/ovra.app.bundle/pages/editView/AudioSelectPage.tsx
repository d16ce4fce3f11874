/*
 * Offers the audio devices for the panel group of the edited view and passes the choice on to
 * PanelActions. What is selected is read from PanelStore, so the list follows each change. Taking
 * a new input or clearing leads back to the edit page, while a tap on a selected device removes it
 * and stays here.
 */
import ApplicationActions from '../../actions/ApplicationActions';
import PanelActions from '../../actions/PanelActions';
import { Page } from '../../common/components/page/Page';
import { BackButton } from '../../header/BackButton';
import { Toolbar } from '../../header/Toolbar';
import { PageTypes } from '../../libs/PageTypes';
import { useStores } from '../../libs/useStores';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { AudioDevicesList } from '../../lists/audiodevices/AudioDevicesList';
import PanelStore from '../../stores/PanelStore';
import { AudioDevice } from '../../types/AudioDevice';

const id = PanelGroupTypes.editView;

/** Lets the user choose what is heard with the edited view. */
export function AudioSelectPage() {
  const input = useStores(() => PanelStore.getAudioInput(id));
  const output = useStores(() => PanelStore.getAudioOutput(id));
  return (
    <Page pageName="editView-audioSelect-page" header={<AudioSelectToolbar />}>
      <AudioDevicesList
        id="editViewPage-audio-select-page-list"
        displayInput
        selectedInputs={input && [new AudioDevice(input)]}
        selectedOutputs={output && [new AudioDevice(output)]}
        onClearTap={clear}
        onItemTap={take}
        onSelectedInputTap={() => PanelActions.removeAudioInput(id)}
        onSelectedOutputTap={() => PanelActions.removeAudioOutput(id)}
      />
    </Page>
  );
}

const AudioSelectToolbar = () => (
  <Toolbar title={KZ._('Select Audio Device')} left={[<BackButton key="back" />]} />
);

const leave = () => ApplicationActions.changePage(PageTypes.editView);

function clear(): void {
  // Only the input is cleared. A selected output stays until it is tapped itself.
  PanelActions.removeAudioInput(id);
  leave();
}

/** A speaker is only listed so that it can be removed. */
function take({ source }: AudioDevice): void {
  // For a device without input, nothing is set and the page stays open.
  if (!source.supportsInput) return;
  PanelActions.setAudioInput({ id, audioDevice: source });
  leave();
}
