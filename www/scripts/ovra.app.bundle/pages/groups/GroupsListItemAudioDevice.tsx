/*
 * Shows an audio device as a row with its name and place, which puts the device on the live page
 * when tapped. The row is marked as selected while the live panels use the device, and is disabled
 * when the device itself isn't enabled.
 */
import { ListItem } from '../../common/list/ListItem';
import { useStores } from '../../libs/useStores';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { AudioDeviceListItem } from '../../lists/audiodevices/AudioDeviceListItem';
import { AudioDeviceTypeIcon } from '../../lists/audiodevices/AudioDeviceTypeIcon';
import { placeOf } from '../../stores/aggregators/placeOf';
import PanelStore from '../../stores/PanelStore';
import type { AudioDevice } from '../../types/AudioDevice';
import { getAudioDeviceKey } from '../../types/StoreUtils';
import { showAudioDeviceOnLive } from '../../utils/showOnLive';

type GroupsListItemAudioDeviceProps = { audioDevice: AudioDevice };

/** A microphone or a speaker of a group. */
export function GroupsListItemAudioDevice({ audioDevice }: GroupsListItemAudioDeviceProps) {
  const { place, isConnected } = useStores(() => ({
    place: placeOf(audioDevice.source),
    isConnected: isConnectedLive(audioDevice),
  }));
  return (
    <ListItem
      left={<AudioDeviceTypeIcon audioDevice={audioDevice} active={isConnected} deviceCaptureSupported />}
      lines={[audioDevice.name, ...place]}
      selected={isConnected}
      disabled={!audioDevice.enabled()}
      onTap={() => showAudioDeviceOnLive(audioDevice)}
    />
  );
}

GroupsListItemAudioDevice.containsText = AudioDeviceListItem.containsText;

/**
 * Looks at both the input and the output of the live panels, since the device may be either. Keys
 * are compared instead of objects, so another object for the same device still counts. With
 * neither chosen, the answer is false.
 */
const isConnectedLive = ({ key }: AudioDevice): boolean =>
  [PanelStore.getAudioInput, PanelStore.getAudioOutput].some((getDevice) => {
    const device = getDevice(PanelGroupTypes.live);
    return device !== undefined && getAudioDeviceKey(device) === key;
  });
