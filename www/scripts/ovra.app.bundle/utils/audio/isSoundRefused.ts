import { audioOutput } from '../../libs/audio/audioOutput';
import { isUntouched } from '../../libs/device/isUntouched';
import HostDeviceStore from '../../stores/HostDeviceStore';

/**
 * Whether the user was asked for the permission to play, and lets that pass. On a page that has started by itself nobody was there to
 * answer, and whoever has permitted it before has lost it to a call: then it goes on waiting for the next tap.
 */
export const isSoundRefused = (): boolean =>
  HostDeviceStore.getAudioPlaybackRequiresUserInteraction() && !isUntouched() && !audioOutput.wasPermitted();
