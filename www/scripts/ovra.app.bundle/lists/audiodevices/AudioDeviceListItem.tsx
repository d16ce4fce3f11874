import { ListItem } from '../../common/list/ListItem';
import { matchesText } from '../../common/list/listState';
import { useStores } from '../../libs/useStores';
import { placeOf } from '../../stores/aggregators/placeOf';
import type { AudioDevice } from '../../types/AudioDevice';
import { CaptureActiveIcon, PlaybackActiveIcon } from './ActiveIcons';
import { AudioDeviceTypeIcon } from './AudioDeviceTypeIcon';

type OnDevice = (audioDevice: AudioDevice) => void;

export type AudioDeviceListItemProps = {
  audioDevice: AudioDevice;
  /** The user listens to it. */
  selectedInput?: boolean;
  /** The user talks to it. */
  selectedOutput?: boolean;
  /** Whether the list is for talking, and this device can record. */
  deviceCaptureSupported?: boolean;
  /** Hears of no tap on a device that is disabled. */
  onTap?: OnDevice;
  onSelectedInputTap?: OnDevice;
  onSelectedOutputTap?: OnDevice;
};

/** A microphone or a speaker of a recorder. */
export function AudioDeviceListItem({
  audioDevice,
  selectedInput = false,
  selectedOutput = false,
  deviceCaptureSupported,
  onTap,
  onSelectedInputTap,
  onSelectedOutputTap,
}: AudioDeviceListItemProps) {
  const place = useStores(() => placeOf(audioDevice.source));
  const selected = selectedInput || selectedOutput;
  return (
    <ListItem
      left={
        <AudioDeviceTypeIcon
          audioDevice={audioDevice}
          active={selected}
          deviceCaptureSupported={deviceCaptureSupported}
        />
      }
      lines={[audioDevice.name, ...place]}
      right={
        <>
          <CaptureActiveIcon audioDevice={audioDevice} active={selectedOutput} onTap={onSelectedOutputTap} />
          <PlaybackActiveIcon audioDevice={audioDevice} active={selectedInput} onTap={onSelectedInputTap} />
        </>
      }
      selected={selected}
      onTap={audioDevice.enabled() ? () => onTap?.(audioDevice) : undefined}
    />
  );
}

AudioDeviceListItem.containsText = (
  { audioDevice }: Pick<AudioDeviceListItemProps, 'audioDevice'>,
  text: string,
): boolean => matchesText([audioDevice.name, ...placeOf(audioDevice.source)], text);
