import type * as KZWEB2 from '../../../api-v2';
import type { ItemId } from '../../../api-v2/ItemId';
import type { CameraPreset } from '../../actions/CameraActions';
import type { HistoryItemType, UsedItem } from '../../libs/HistoryItemTypes';
import { recorderCameraOf } from '../../types/Camera';
import { getServerKey, getServiceKey } from '../../types/StoreUtils';
import { getLinkSideServer } from '../eventMonitoring/linkSides';

/*
 * What is counted when something is used: the thing itself, and often the recorder and the web service with it. Of a
 * digital-PTZ view that is its camera, since the next one has another id.
 */

/** Something that a web service knows by a name. */
export function toServiceItem(
  itemType: HistoryItemType,
  itemId: string,
  service?: KZWEB2.Service | null,
): UsedItem {
  return { key: service ? getServiceKey(service) : '', itemId, itemType };
}

/** A view or a tour, under two of the recorders that share it: so it is found without either. */
export const getPickedUses = (
  itemType: HistoryItemType,
  itemId: string,
  { ownerKeys = [], service }: { ownerKeys?: readonly string[]; service?: KZWEB2.Service | null },
): UsedItem[] =>
  ownerKeys.length > 0
    ? ownerKeys.slice(0, 2).map((key) => ({ key, itemId, itemType }))
    : [toServiceItem(itemType, itemId, service)];

const toService = (service: KZWEB2.Service) => toServiceItem('service', service.slug, service);
const toServer = (server: KZWEB2.Server) => toServiceItem('server', getServerKey(server), server.service);

type ServerItem = { server: KZWEB2.Server; id: ItemId; name: string };

export function getServerItemUses(itemType: HistoryItemType, { server, id, name }: ServerItem): UsedItem[] {
  const item = { key: getServerKey(server), itemId: id === '' ? name : id, itemType };
  return [item, toServer(server), toService(server.service)];
}

export function getSensorUses({ id, name, device }: KZWEB2.SecurityIntegrationsDeviceSensor): UsedItem[] {
  const [sensor, ...owners] = getServerItemUses('sensor', { server: device.server, id, name });
  return sensor ? [{ ...sensor, deviceId: device.id }, ...owners] : [];
}

export function getPresetUses({ camera, preset }: CameraPreset): UsedItem[] {
  const source = recorderCameraOf(camera)?.sourceCamera;
  if (!source) return [];
  return [{ key: getServerKey(source.server), itemId: `${source.id}-${preset.id}`, itemType: 'ptzPreset' }];
}

/** A recorder counts once for each end of a link that lies on it. */
export function getProfileUses({ name, service, events }: KZWEB2.EventMonitorProfile): UsedItem[] {
  const profile = toServiceItem('eventMonitorProfile', name, service);
  if (!service) return [profile];
  const servers = events
    .flatMap(({ source, target }) => [source, target])
    .flatMap((side) => getLinkSideServer(side) ?? []);
  return [profile, toService(service), ...servers.map(toServer)];
}
