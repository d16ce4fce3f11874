import * as KZWEB2 from '../../../api-v2';
import type { TargetContent } from '../../actions/VideoPushActions';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import TourStore from '../../stores/TourStore';
import { getServerKey, getServiceKey } from '../../types/StoreUtils';

const { liveVideo, liveTours } = KZWEB2.VideoPushCapabilities;

/** The recorders whose cameras and microphones a view, or the tour of the live page, shows. */
export function getContentServers(content: KZWEB2.View | KZWEB2.Tour): readonly KZWEB2.Server[] {
  const views =
    content instanceof KZWEB2.Tour
      ? content.items.flatMap(({ view }) => TourStore.getStepView(PanelGroupTypes.live, view) ?? [])
      : [content];
  const servers = views.flatMap(({ items }) => items.flatMap(({ serverInstance }) => serverInstance ?? []));
  return [...new Set(servers)];
}

/** Whether a display belongs to a web service. */
export const isTargetOf = (service: KZWEB2.Service, { servers }: KZWEB2.VideoPushTarget): boolean =>
  servers.some((server) => getServiceKey(server.service) === getServiceKey(service));

/** The recorders through which a display is reached that have something of the content. */
export function getSharedServers(
  target: KZWEB2.VideoPushTarget,
  { service, content }: TargetContent,
): readonly KZWEB2.Server[] {
  if (!isTargetOf(service, target)) return []; // there, a tour of the same name may show other cameras
  // Their keys name the web service as well, without which their ids would say nothing.
  const keys = getContentServers(content).map((server) => getServerKey(server));
  return target.servers.filter((server) => keys.includes(getServerKey(server)));
}

/** Whether a display can show what is to be sent. */
export function canShow(target: KZWEB2.VideoPushTarget, offered: TargetContent | undefined): boolean {
  if (!offered) return false;
  const needed = offered.content instanceof KZWEB2.Tour ? liveTours : liveVideo;
  return target.capabilities.includes(needed) && getSharedServers(target, offered).length > 0;
}
