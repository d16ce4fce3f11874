import type * as KZWEB2 from '../../../../api-v2';
import HostDeviceActions from '../../../actions/HostDeviceActions';
import { AudioPlaybackController } from '../../../libs/audio/AudioPlaybackController';
import { AudioRequest, AudioRequestSource } from '../../../libs/audio/AudioRequest';
import { followStores } from '../../../libs/followStores';
import { PanelGroupTypes } from '../../../libs/video/PanelGroupTypes';
import PanelStore from '../../../stores/PanelStore';
import SearchStore from '../../../stores/SearchStore';

const { search } = PanelGroupTypes;

/** The players' own clock. The time in the store follows it in steps that one would hear. */
const getClock = () => PanelStore.getPlayer(search)?.clock;
const getTime = () => getClock()?.time ?? SearchStore.getTime()?.getTime() ?? Date.now();

/** Lets the sound of the search run with its pictures, until the returned function is called. Gaps in it are silence. */
export function followPlayback(): () => void {
  let clock = getClock();
  let leaveClock = clock?.listen(followClock);
  /** Its sound can't be played, and the user knows. It is tried again when they play it anew. */
  let givenUp: KZWEB2.Search | null = null;
  const unlisten = AudioPlaybackController.listen(({ kind }) => {
    if (kind === 'unplayable') givenUp = SearchStore.getSearch();
  });
  const unfollow = followStores(() => {
    if (clock !== getClock()) {
      leaveClock?.();
      clock = getClock();
      leaveClock = clock?.listen(followClock);
    }
    followClock();
    if (!isPlaying()) givenUp = null;
    if (!givenUp || givenUp !== SearchStore.getSearch()) updateRequest();
  });
  return () => {
    unfollow();
    unlisten();
    leaveClock?.();
    stop();
    AudioPlaybackController.resume('standing');
  };
}

const isPlaying = () => PanelStore.getPlaybackSpeed(search) > 0;

/**
 * Nobody who moves or stops playback need think of its sound: the clock tells at once, and also waits for the first picture
 * after a seek.
 */
function followClock(): void {
  if (getClock()?.speed === 1) {
    AudioPlaybackController.resume('standing');
  } else {
    AudioPlaybackController.pause('standing');
    if (isPlaying()) AudioPlaybackController.prepare();
  }
}

function updateRequest(): void {
  const played = SearchStore.getSearch();
  const device = played?.audioInputs[0];
  if (device && AudioPlaybackController.activeRequest?.source.search === played) return;
  if (device && isPlaying()) {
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
}
