import * as KZWEB2 from '../../../api-v2';
import VideoPushActions from '../../actions/VideoPushActions';
import TourStore from '../../stores/TourStore';
import VideoPushStore from '../../stores/VideoPushStore';
import { getSharedServers } from './canShow';

const { fullScreen, hideNavbar, hideToolbar } = KZWEB2.VideoPushDisplaySettings;

/** Sends what has been chosen to every ticked display that is still there. */
export function sendContent(): void {
  const offered = VideoPushStore.getTargetContent();
  if (!offered) return;
  const folders = offered.content instanceof KZWEB2.Tour ? TourStore.getFolders() : [];
  for (const key of VideoPushStore.getSelectedTargets()) {
    const target = VideoPushStore.findTarget(key);
    if (!target) continue;
    const { id, name, capabilities, maxPanels } = target;
    const servers = getSharedServers(target, offered);
    const addressee = new KZWEB2.VideoPushTarget(id, name, servers, capabilities, maxPanels);
    const message = new KZWEB2.VideoPushMessage(
      servers.length > 0 ? addressee : target, // a message without recorders would belong to no row
      VideoPushStore.getName(),
      offered.content,
      folders,
    );
    if (servers.length > 0) VideoPushActions.sendMessage(message);
    else VideoPushActions.refuseMessage(message);
  }
  VideoPushActions.unselectAllTargets();
}

/** Has a display fill its screen with video. */
export function sendFullScreen(target: KZWEB2.VideoPushTarget): void {
  const settings = [fullScreen, hideNavbar, hideToolbar];
  VideoPushActions.sendMessage(new KZWEB2.VideoPushMessage(target, VideoPushStore.getName(), settings));
}
