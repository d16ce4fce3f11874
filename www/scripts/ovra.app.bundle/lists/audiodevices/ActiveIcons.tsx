import { memo } from 'react';
import { IconButton } from '../../common/buttons/IconButton';
import { Icons } from '../../common/icons/Icons';
import { ListIcon } from '../../common/list/ListIcon';
import type { AudioDevice } from '../../types/AudioDevice';

type ActiveIconProps = {
  audioDevice: AudioDevice;
  /** Without it there is nothing. */
  active?: boolean;
  onTap?: (audioDevice: AudioDevice) => void;
};

/** Ends talking to an audio device. */
export const CaptureActiveIcon = memo(function CaptureActiveIcon(props: ActiveIconProps) {
  return <DisconnectButton {...props} icon={Icons.disconnectMic} label={KZ._('Stop talking')} />;
});

/** Ends listening to an audio device. */
export const PlaybackActiveIcon = memo(function PlaybackActiveIcon(props: ActiveIconProps) {
  return <DisconnectButton {...props} icon={Icons.disconnectAudio} label={KZ._('Stop listening')} />;
});

type DisconnectButtonProps = ActiveIconProps & { icon: string; label: string };

const DisconnectButton = ({ audioDevice, active = false, onTap, icon, label }: DisconnectButtonProps) => (
  <IconButton display={active} label={label} onTap={() => onTap?.(audioDevice)}>
    <ListIcon icon={icon} />
  </IconButton>
);
