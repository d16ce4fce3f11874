import ServerActions from '../../actions/ServerActions';
import { DefaultEmptyList } from '../../common/list/DefaultEmptyList';
import { NoItems } from '../../common/list/NoItems';

type AudioDeviceErrorItemProps = {
  /** How many rows there would be without a filter text. */
  total: number;
  deviceCaptureSupported?: boolean;
  devicePlaybackSupported?: boolean;
};

/** Stands in place of the rows when there are none. */
export function AudioDeviceErrorItem({
  total,
  deviceCaptureSupported = false,
  devicePlaybackSupported = false,
}: AudioDeviceErrorItemProps) {
  const header = KZ.N_('No available audio devices');
  if (!deviceCaptureSupported && !devicePlaybackSupported) {
    const body = KZ.N_('This device does not support audio playback or capture.');
    return <DefaultEmptyList header={header} body={body} />;
  }
  const body = KZ.N_('There are no audio devices available for the current selection.');
  return <NoItems call={ServerActions.fetchAudioDevices} total={total} header={header} body={body} />;
}
