import * as KZWEB2 from '../../../api-v2';
import type { TargetContent } from '../../actions/VideoPushActions';
import { getViewForPanelGroup } from '../../libs/video/getViewForPanelGroup';
import { LARGEST_LAYOUT } from '../../libs/video/LayoutTypes';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { getLayoutForNumCameras } from '../../libs/video/VideoUtils';
import { may } from '../../stores/aggregators/may';
import PanelStore from '../../stores/PanelStore';
import StatusStore from '../../stores/StatusStore';
import TourStore from '../../stores/TourStore';
import type { LiveCamera } from '../../types/LiveCamera';
import { getServiceKey } from '../../types/StoreUtils';
import { getContentServers } from './canShow';

const { live } = PanelGroupTypes;

/** What the live page shows, as it can be sent: its tour, or else its panels. */
export function getLiveContent(): TargetContent | undefined {
  const tour = TourStore.getActiveTour(live);
  if (tour && !isAmbiguous(tour)) return tour.service ? withoutOthers(tour.service, tour) : undefined;

  const { layout, cameras } = getPanels();
  const audio = PanelStore.getOwnAudioInput(live);
  const view = getViewForPanelGroup(layout, cameras, audio);
  const service = getContentServers(view).find((server) => may('push', server))?.service;
  return service && withoutOthers(service, view);
}

/** Whether a display may take another tour for this one: it gets no more than the name, by a web service. */
function isAmbiguous(tour: KZWEB2.Tour): boolean {
  const { service } = tour;
  const tree = TourStore.getTree();
  return (
    service !== null && tree.getNamesakes(tour).some((other) => tree.isOwnedBy(other, getServiceKey(service)))
  );
}

/** The scroll view shows every camera, so of it only those count that are on the screen. */
function getPanels(): { layout: KZWEB2.Layout; cameras: readonly LiveCamera[] } {
  const cameras = PanelStore.getCameras(live);
  if (!PanelStore.isScrollView()) return { layout: PanelStore.getLayout(live), cameras };
  const onScreen = StatusStore.getVisiblePanels();
  const seen = cameras.filter(({ slot }) => onScreen.includes(slot));
  return {
    layout: getLayoutForNumCameras(seen.length) ?? LARGEST_LAYOUT,
    cameras: seen.map((shown, slot) => ({ ...shown, slot })),
  };
}

/**
 * What displays of one web service can show, and the user may send to them. They know nothing of the cameras of another one, which
 * may have the same ids. Each display fetches a tour by itself, so that is sent whole or not at all.
 */
function withoutOthers(
  service: KZWEB2.Service,
  content: KZWEB2.View | KZWEB2.Tour,
): TargetContent | undefined {
  const isOwn = (server: KZWEB2.Server) => getServiceKey(server.service) === getServiceKey(service);
  const servers = getContentServers(content);
  const isPartial = !servers.every(isOwn);
  const isForbidden = servers.some((server) => isOwn(server) && !may('push', server));
  if (content instanceof KZWEB2.Tour) return isForbidden ? undefined : { service, content, isPartial };
  if (!isPartial && !isForbidden) return { service, content };
  const { name, folder, items, layout, layoutInfo, order } = content;
  const own = items.filter(({ serverInstance: server }) => server && isOwn(server) && may('push', server));
  const left = new KZWEB2.View(name, folder, own, layout, layoutInfo, order);
  return { service, content: left, isPartial, isForbidden };
}
