/*
 * Leads from a remembered use back to the object that can be shown or opened now. `findLiveObject`
 * picks the finder for the kind of item and hands it the key, the id as text and the device id, if
 * there is one. Most finders first look up the recorder by its key and search there; the others
 * ask a store by name or key, or search the folder tree of tours or views. Nothing is kept here,
 * so each call sees what the stores hold at that moment.
 */
import type * as KZWEB2 from '../../../api-v2';
import type { ItemId } from '../../../api-v2/ItemId';
import { findById } from '../../../api-v2/server/find';
import type { CameraPreset } from '../../actions/CameraActions';
import type { FolderTree } from '../../libs/FolderTree';
import type { HistoryItemType, UsedItem } from '../../libs/HistoryItemTypes';
import type { Filed } from '../../libs/KZWEB2FolderUtil';
import { Camera } from '../../types/Camera';
import type { ClientView } from '../../types/ClientView';
import AudioDeviceStore from '../AudioDeviceStore';
import CameraStore from '../CameraStore';
import EventMonitoringStore from '../EventMonitoringStore';
import SecurityIntegrationsStore from '../SecurityIntegrationsStore';
import ServerStore from '../ServerStore';
import ServiceStore from '../ServiceStore';
import SoftTriggerStore from '../SoftTriggerStore';
import TourStore from '../TourStore';
import ViewStore from '../ViewStore';

/** What each kind of history item stands for. */
export type LiveObjects = {
  camera: KZWEB2.Camera;
  sensor: KZWEB2.SecurityIntegrationsDeviceSensor;
  audioDevice: KZWEB2.AudioDevice;
  ptzPreset: CameraPreset;
  eventMonitorProfile: KZWEB2.EventMonitorProfile;
  tour: KZWEB2.Tour;
  view: KZWEB2.View;
  clientView: ClientView;
  softTrigger: KZWEB2.Trigger;
  server: KZWEB2.Server;
  service: KZWEB2.Service;
};

type Finder<Found> = (key: string, itemId: string, deviceId?: ItemId) => Found | undefined;

/**
 * Without a recorder for the key, `find` isn't called and the result is undefined, so the finders
 * wrapped in this may rely on having a server.
 */
const onServer =
  <Found>(
    find: (server: KZWEB2.Server, itemId: string, deviceId?: ItemId) => Found | undefined,
  ): Finder<Found> =>
  (key, itemId, deviceId) => {
    const server = ServerStore.getServerByKey(key);
    return server && find(server, itemId, deviceId);
  };

/**
 * This map is built while the module loads. `findSensor` and `findPreset` can be named here since
 * function declarations are hoisted; `findPicked` is a const further down and may only be used
 * inside arrow functions, or loading would throw.
 */
const finders: { [Kind in HistoryItemType]: Finder<LiveObjects[Kind]> } = {
  camera: onServer(CameraStore.getSourceCameraById),
  sensor: onServer(findSensor),
  audioDevice: onServer(AudioDeviceStore.getAudioDevice),
  ptzPreset: onServer(findPreset),
  eventMonitorProfile: (_key, name) => EventMonitoringStore.getProfile(name),
  tour: (key, id) => findPicked(TourStore.getTree(), id, key),
  view: (key, id) => findPicked(ViewStore.getTree(), id, key),
  clientView: (_key, name) => ViewStore.getClientView(name),
  softTrigger: onServer(SoftTriggerStore.getTriggerById),
  // For a recorder, `toServer` in uses.ts puts the recorder's key into `itemId`, while `key` is
  // that of its web service.
  server: (_key, serverKey) => ServerStore.getServerByKey(serverKey),
  service: (key) => ServiceStore.getService(key),
};

/** Nothing where the item is gone, or its recorder is not connected. */
export function findLiveObject<Kind extends HistoryItemType>(
  kind: Kind,
  { key, itemId, deviceId }: UsedItem,
): LiveObjects[Kind] | undefined {
  return finders[kind](key, `${itemId}`, deviceId);
}

/** Earlier versions have remembered no more than a web service. */
const findPicked = <Item extends Filed>(tree: FolderTree<Item>, id: string, key: string) =>
  tree.find(id, [key]) ?? (key.includes('/') ? undefined : tree.find(id));

function findSensor(server: KZWEB2.Server, itemId: string, deviceId?: ItemId) {
  if (deviceId === undefined) return SecurityIntegrationsStore.getSensorById(server, itemId);
  const sensors = SecurityIntegrationsStore.getSensorsById(server, itemId);
  // Ids are compared as text, so that 7 and "7" mean the same device.
  return sensors.find(({ device }) => `${device.id}` === `${deviceId}`);
}

/** The ids of camera and preset are joined by a "-", and either may hold more of them. */
function findPreset(server: KZWEB2.Server, itemId: string): CameraPreset | undefined {
  // Each "-" is tried as the joint, from the left: "1-2-3" is read as camera "1" with preset
  // "2-3", then as camera "1-2" with preset "3". The first pair that exists wins.
  for (const { index } of itemId.matchAll(/-/g)) {
    const camera = new Camera(CameraStore.getSourceCameraById(server, itemId.slice(0, index)));
    const preset = findById(CameraStore.getPtzPresets(camera) ?? [], itemId.slice(index + 1));
    if (preset) return { camera, preset };
  }
  return undefined;
}
