import HostDeviceActions from '../../../actions/HostDeviceActions';
import { AudioPlaybackController } from '../../../libs/audio/AudioPlaybackController';
import { AudioRequest, AudioRequestSource } from '../../../libs/audio/AudioRequest';
import { followStores } from '../../../libs/followStores';
import { PanelGroupTypes } from '../../../libs/video/PanelGroupTypes';
import PanelStore from '../../../stores/PanelStore';
import SearchStore from '../../../stores/SearchStore';

const getTime = () => SearchStore.getTime()?.getTime() ?? Date.now();

/** Lets the sound of the search run with its video, until the returned function is called. Gaps in it are silence. */
export function followPlayback(): () => void {
  const unfollow = followStores([SearchStore, PanelStore], updateSound);
  return () => {
    unfollow();
    stop();
  };
}

/** The one place that decides about this sound, by nothing but the state: whoever stops playback needn't think of it. */
function updateSound(): void {
  const played = SearchStore.getSearch();
  const device = played?.audioInputs[0];
  const isPlaying = PanelStore.getPlaybackSpeed(PanelGroupTypes.search) > 0;
  if (device && AudioPlaybackController.activeRequest?.source.search === played) {
    if (isPlaying) AudioPlaybackController.resume('standing');
    else AudioPlaybackController.pause('standing');
  } else if (device && isPlaying) {
    AudioPlaybackController.resume('standing');
    const request = new AudioRequest(new AudioRequestSource(device, played), getTime);
    HostDeviceActions.audioPlaybackActive({ active: true, request });
  } else {
    stop();
  }
}

/** The page that comes next may be playing sound of its own already. */
function stop(): void {
  const isOwn = AudioPlaybackController.activeRequest?.source.search !== undefined;
  if (isOwn) HostDeviceActions.audioPlaybackActive({ active: false });
  AudioPlaybackController.resume('standing');
}
