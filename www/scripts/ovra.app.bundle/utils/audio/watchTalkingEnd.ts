import type * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import { listenToPhone } from '../../host/listenToPhone';
import { appFlux } from '../../libs/appFlux';
import { getPanelGroupForPageType } from '../../libs/video/PanelGroupTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import { may } from '../../stores/aggregators/may';
import PanelStore from '../../stores/PanelStore';
import PermissionsStore from '../../stores/PermissionsStore';
import ServerStore from '../../stores/ServerStore';
import { getAudioDeviceKey, getServerKey } from '../../types/StoreUtils';

/** `left`: the user has gone on to something else. `cutOff`: the recorder can't be talked to any more, which they didn't ask for. */
export type TalkingEnd = 'left' | 'cutOff';

/**
 * Calls back when talking to a device has to end although the button may still be held: nobody sees the button any more,
 * the recorder can't be talked to, or somebody else is to hear what is said. The returned function ends the watch.
 */
export function watchTalkingEnd(device: KZWEB2.AudioDevice, onEnd: (end: TalkingEnd) => void): () => void {
  const over = new AbortController();
  const { signal } = over;
  const { pageId } = ApplicationStore.getCurrentPageInfo();
  const getOutput = () => {
    const output = PanelStore.getAudioOutput(getPanelGroupForPageType(pageId));
    return output && getAudioDeviceKey(output); // a list that is fetched again has new objects
  };
  const chosen = getOutput();
  const leave = () => onEnd('left');
  const unsubscribes = [
    appFlux.listenBefore(ApplicationActions.resetAllData, leave),
    PanelStore.listen(() => getOutput() !== chosen && leave()),
    ApplicationStore.listen(() => ApplicationStore.getCurrentPageInfo().pageId !== pageId && leave()),
    PermissionsStore.listen(() => !may('talk', device) && onEnd('cutOff')),
    ServerStore.listen(() => !isInUse(device.server) && onEnd('cutOff')),
  ];
  document.addEventListener('visibilitychange', leave, { signal });
  listenToPhone('pause', leave, { signal });
  return () => {
    over.abort();
    for (const unsubscribe of unsubscribes) unsubscribe();
  };
}

const isInUse = (server: KZWEB2.Server) =>
  ServerStore.isEnabled(server) && ServerStore.getServerByKey(getServerKey(server)) !== undefined;
