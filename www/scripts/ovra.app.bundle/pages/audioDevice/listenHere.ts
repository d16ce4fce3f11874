import type * as KZWEB2 from '../../../api-v2';
import HostDeviceActions from '../../actions/HostDeviceActions';
import PanelActions from '../../actions/PanelActions';
import { AudioPlaybackController } from '../../libs/audio/AudioPlaybackController';
import { AudioRequest, AudioRequestSource } from '../../libs/audio/AudioRequest';
import { runLater } from '../../libs/flux/runLater';

/* Listening on the page about one device. The managers that play the sound of other pages leave it alone. */

let own: AudioRequest | undefined;

export function startListening(groupId: string, device: KZWEB2.AudioDevice): void {
  PanelActions.setAudioInput({ id: groupId, audioDevice: device });
  own = new AudioRequest(new AudioRequestSource(device));
  HostDeviceActions.audioPlaybackActive({ active: true, request: own });
}

export function stopListening(groupId: string): void {
  PanelActions.removeAudioInput(groupId);
  HostDeviceActions.audioPlaybackActive({ active: false });
}

/** The page that comes next may be playing sound of its own already. */
export function leaveListening(): void {
  runLater(() => {
    const isOwn = own !== undefined && AudioPlaybackController.activeRequest === own;
    own = undefined;
    if (isOwn) HostDeviceActions.audioPlaybackActive({ active: false });
  });
}
