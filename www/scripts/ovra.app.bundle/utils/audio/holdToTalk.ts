import type * as KZWEB2 from '../../../api-v2';
import { AudioCaptureController } from './AudioCaptureController';

/** What `useHold` needs so that the user talks to a device for as long as a button is held, and no longer. */
export const holdToTalk = (device: KZWEB2.AudioDevice) => ({
  onPress: () => AudioCaptureController.startAudioCapture(device),
  onPressUp: () => AudioCaptureController.stopAudioCapture(),
});
