import * as KZWEB2 from '../../../api-v2';
import { findById } from '../../../api-v2/server/find';
import { getServerKey } from '../../types/StoreUtils';
import ServerStore from '../ServerStore';

/** What triggers a link, or what the link then shows. */
export type LinkSide = KZWEB2.EventMonitorLinkSource | KZWEB2.EventMonitorLinkTarget;

/*
 * A link names a recorder by its session, and every resume logs in anew. Only when the list arrives does that session
 * still tell which recorder is meant: from then on the side goes by the recorder's key.
 */

const recorders = new WeakMap<LinkSide, { key: string; serial: string }>();

/** Notes which recorders the links of a new list mean, among those of the web service that has sent it. */
export function noteLinkSides(
  service: KZWEB2.Service,
  profiles: readonly KZWEB2.EventMonitorProfile[],
): void {
  const servers = ServerStore.getServersForService(service);
  for (const { source, target } of profiles.flatMap(({ events }) => events)) {
    for (const side of [source, target]) {
      if (!side || side.type === KZWEB2.EventMonitorLinkSourceTypes.None) continue;
      const server = ServerStore.getServerById(service, `${side.server}`) ?? findById(servers, side.server);
      if (!server) continue;
      recorders.set(side, { key: getServerKey(server), serial: server.detailInfo?.serialNo ?? '' });
    }
  }
}

/** Has the copy of a side mean the same recorder. */
export function noteCopy(copy: LinkSide, side: LinkSide | null): void {
  const recorder = side && recorders.get(side);
  if (recorder) recorders.set(copy, recorder);
}

/** The key of the recorder on which a link begins or ends. */
export const getLinkSideKey = (side: LinkSide): string | undefined => recorders.get(side)?.key;

/** Its serial number, which is the same behind every web service; empty where that is unknown. */
export const getLinkSideSerial = (side: LinkSide | null | undefined): string =>
  (side && recorders.get(side)?.serial) ?? '';

/** The recorder itself, as long as its web service lists it. */
export function getLinkSideServer(side: LinkSide | null | undefined): KZWEB2.Server | undefined {
  const key = side && getLinkSideKey(side);
  return key ? ServerStore.getServerByKey(key) : undefined;
}
