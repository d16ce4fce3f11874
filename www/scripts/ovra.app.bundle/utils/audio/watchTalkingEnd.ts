import type * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import { appFlux } from '../../libs/appFlux';
import { getPanelGroupForPageType } from '../../libs/video/PanelGroupTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import { may } from '../../stores/aggregators/may';
import PanelStore from '../../stores/PanelStore';
import PermissionsStore from '../../stores/PermissionsStore';
import ServerStore from '../../stores/ServerStore';
import { getAudioDeviceKey } from '../../types/StoreUtils';

/**
 * Calls `end` when talking to a device has to end although the button may still be held: nobody sees the button any more,
 * the recorder can't be talked to, or somebody else is to hear what is said. The returned function ends the watch.
 */
export function watchTalkingEnd(device: KZWEB2.AudioDevice, end: () => void): () => void {
  const over = new AbortController();
  const { signal } = over;
  const { pageId } = ApplicationStore.getCurrentPageInfo();
  const getOutput = () => {
    const output = PanelStore.getAudioOutput(getPanelGroupForPageType(pageId));
    return output && getAudioDeviceKey(output); // a list that is fetched again has new objects
  };
  const chosen = getOutput();
  const unsubscribes = [
    appFlux.listenTo(ApplicationActions.resetAllData, end),
    PanelStore.listen(() => getOutput() !== chosen && end()),
    ApplicationStore.listen(() => ApplicationStore.getCurrentPageInfo().pageId !== pageId && end()),
    PermissionsStore.listen(() => !may('talk', device) && end()),
    ServerStore.listen(() => !ServerStore.isEnabled(device.server) && end()),
  ];
  document.addEventListener('visibilitychange', end, { signal });
  document.addEventListener('pause', end, { signal });
  return () => {
    over.abort();
    for (const unsubscribe of unsubscribes) unsubscribe();
  };
}
