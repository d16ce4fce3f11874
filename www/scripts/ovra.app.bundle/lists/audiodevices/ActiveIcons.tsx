/*
 * Two buttons for the row of an audio device, one to stop talking and one to stop listening, each
 * shown only while `active` is set and handing its device to `onTap`.
 */
import { memo } from 'react';
import { Icons } from '../../common/icons/Icons';
import { RowButton } from '../../common/list/RowButton';
import { useTexts } from '../../libs/useTexts';
import type { AudioDevice } from '../../types/AudioDevice';

type ActiveIconProps = {
  audioDevice: AudioDevice;
  /** Without it there is nothing. */
  active?: boolean;
  /**
   * Without it an active button still appears, but a tap on it does nothing.
   */
  onTap?: (audioDevice: AudioDevice) => void;
};

/** Ends talking to an audio device. */
export const CaptureActiveIcon = memo(({ audioDevice, active = false, onTap }: ActiveIconProps) => {
  useTexts();
  const label = KZ._('Stop talking');
  // When inactive this returns false, for which React renders nothing.
  return active && <RowButton icon={Icons.disconnectMic} label={label} onTap={() => onTap?.(audioDevice)} />;
});

/** Ends listening to an audio device. */
export const PlaybackActiveIcon = memo(({ audioDevice, active = false, onTap }: ActiveIconProps) => {
  useTexts();
  const label = KZ._('Stop listening');
  return (
    active && <RowButton icon={Icons.disconnectAudio} label={label} onTap={() => onTap?.(audioDevice)} />
  );
});
