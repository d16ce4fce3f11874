import { Icons } from '../../common/icons/Icons';
import { ListIconPrimary } from '../../common/list/ListIcon';
import type { AudioDevice } from '../../types/AudioDevice';
import styles from './AudioDeviceTypeIcon.module.css';

type AudioDeviceTypeIconProps = {
  audioDevice: AudioDevice;
  active?: boolean;
  /** Whether the user could talk to the device. */
  deviceCaptureSupported?: boolean;
};

/** Tells what an audio device is for: to talk to, or else to listen to. */
export const AudioDeviceTypeIcon = ({
  audioDevice,
  active = false,
  deviceCaptureSupported = false,
}: AudioDeviceTypeIconProps) => (
  <ListIconPrimary
    icon={deviceCaptureSupported && audioDevice.supportsOutput() ? Icons.mic : Icons.speakerOn}
    on={active}
    className={styles.icon}
  />
);
