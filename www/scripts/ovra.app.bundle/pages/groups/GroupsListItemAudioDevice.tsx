import { ListItem } from '../../common/list/ListItem';
import { useStores } from '../../libs/useStores';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { AudioDeviceListItem } from '../../lists/audiodevices/AudioDeviceListItem';
import { AudioDeviceTypeIcon } from '../../lists/audiodevices/AudioDeviceTypeIcon';
import PanelStore from '../../stores/PanelStore';
import type { AudioDevice } from '../../types/AudioDevice';
import { getAudioDeviceKey } from '../../types/StoreUtils';
import { showAudioDeviceOnLive } from '../../utils/showOnLive';

type GroupsListItemAudioDeviceProps = { audioDevice: AudioDevice };

/** A microphone or a speaker of a group. */
export function GroupsListItemAudioDevice({ audioDevice }: GroupsListItemAudioDeviceProps) {
  const isConnected = useStores(() => isConnectedLive(audioDevice));
  return (
    <ListItem
      left={<AudioDeviceTypeIcon audioDevice={audioDevice} active={isConnected} deviceCaptureSupported />}
      lines={[audioDevice.name, audioDevice.service, audioDevice.server]}
      selected={isConnected}
      disabled={!audioDevice.enabled()}
      onTap={() => showAudioDeviceOnLive(audioDevice)}
    />
  );
}

GroupsListItemAudioDevice.containsText = AudioDeviceListItem.containsText;

const isConnectedLive = ({ key }: AudioDevice): boolean =>
  [PanelStore.getAudioInput, PanelStore.getAudioOutput].some((getDevice) => {
    const device = getDevice(PanelGroupTypes.live);
    return device !== undefined && getAudioDeviceKey(device) === key;
  });
