/*
 * Shows the audio devices and turns a tap into a change of the search selection. The page has no
 * state of its own: it reads the selected devices from SearchSelectionStore and writes through
 * SearchSelectionActions. A tap goes to choose, which either acts at once or asks first, and a
 * choice that is carried out ends with a change to the set-up page.
 */
import ApplicationActions from '../../actions/ApplicationActions';
import SearchSelectionActions from '../../actions/SearchSelectionActions';
import { Page } from '../../common/components/page/Page';
import { PageTypes } from '../../libs/PageTypes';
import { useStores } from '../../libs/useStores';
import { AudioDevicesList } from '../../lists/audiodevices/AudioDevicesList';
import { SEARCH_LIST } from '../../lists/audiodevices/audioDeviceRows';
import SearchSelectionStore from '../../stores/SearchSelectionStore';
import { AudioDevice } from '../../types/AudioDevice';
import { MessageDialogTypes } from '../../types/MessageDialog';
import { serverKeyFromItemKey } from '../../types/StoreUtils';
import { SearchAudioDevicesToolbar } from './SearchAudioDevicesToolbar';

/** Lets the user choose what is heard during a search. Each choice holds at once, and leads back. */
export function SearchAudioDevicesPage() {
  const selected = useStores(getSelectedDevices);
  return (
    <Page pageName="search-audio-devices-page" header={<SearchAudioDevicesToolbar />}>
      <AudioDevicesList
        id={SEARCH_LIST}
        displayInput
        selectedInputs={selected}
        onClearTap={clear}
        onItemTap={choose}
        onSelectedInputTap={choose}
      />
    </Page>
  );
}

const getSelectedDevices = () =>
  SearchSelectionStore.getItems().filter((item) => item instanceof AudioDevice);

const leave = () => ApplicationActions.changePage(PageTypes.searchSelection);

/**
 * Drops whatever is not a camera, so Gate and Camera 1 become Camera 1 alone, and then leads back.
 */
function clear(): void {
  SearchSelectionActions.setItems(
    SearchSelectionStore.getChosen().filter(({ itemType }) => itemType === 'camera'),
  );
  leave();
}

/** A search holds one device, and only what is on one recorder. */
function choose(device: AudioDevice): void {
  // Cameras count here as well as devices, so a device can be foreign although no other device is
  // chosen.
  const isForeign = SearchSelectionStore.getChosen().some(
    ({ key }) => serverKeyFromItemKey(key) !== device.serverKey,
  );
  const selected = getSelectedDevices();
  // This case has to come first. The later ones keep the chosen cameras, which would then be mixed
  // with a device of another recorder.
  if (isForeign) {
    ask(
      KZ._(
        'Searches can only be performed on items in the same server. Would you like to deselect your current search selections and select this device?',
      ),
      () => {
        // Replaces the whole selection, cameras included.
        SearchSelectionActions.setItems([device]);
        leave();
      },
    );
  } else if (selected.some(({ key }) => key === device.key)) {
    // A tap on the device that is already chosen takes it out again.
    SearchSelectionActions.removeItem(device);
    leave();
  } else if (selected.length > 0) {
    ask(
      KZ._(
        'Only one audio device can be searched at a time.  Do you want to deselect the other item and select this one?',
      ),
      () => {
        // The order matters, since clear sets the selection to the cameras alone and would drop a
        // device added before it. It also leads back, so leave is not called here.
        clear();
        SearchSelectionActions.addItem(device);
      },
    );
  } else {
    SearchSelectionActions.addItem(device);
    leave();
  }
}

/**
 * Only a handler for the Yes is passed on, so a No changes neither the selection nor the page.
 */
const ask = (message: string, onOK: () => void) =>
  ApplicationActions.showMessageDialog({ message, type: MessageDialogTypes.YES_NO, onOK });
