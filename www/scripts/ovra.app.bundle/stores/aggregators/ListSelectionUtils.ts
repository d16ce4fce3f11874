import { uniq, uniqBy } from 'es-toolkit';
import * as KZWEB2 from '../../../api-v2';
import { type ListSortType, sortItems } from '../../libs/SortUtils';
import {
  sensorIsAccessControl,
  sensorIsDoor,
  sensorIsPartition,
  sensorIsZone,
} from '../../libs/securityIntegrations/SecurityIntegrationsUtils';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import { type Camera, getListedKey, recorderCameraOf, toCamera } from '../../types/Camera';
import type { ClientView } from '../../types/ClientView';
import type { LiveCamera } from '../../types/LiveCamera';
import { getAudioDeviceKey, getServiceKey } from '../../types/StoreUtils';
import AssociationStore, { type AssociatedItem } from '../AssociationStore';
import EventMonitoringStore from '../EventMonitoringStore';
import HistoryStore from '../HistoryStore';
import PanelStore from '../PanelStore';
import SecurityIntegrationsStore from '../SecurityIntegrationsStore';

/* What a list shows for "Recent", "Frequent" and "Live". Every call reads the stores and gives a new list. */

type Sensor = KZWEB2.SecurityIntegrationsDeviceSensor;

/** The most items of a recent or a frequent list. Whoever looks for anything further down types its name sooner. */
const MAX_ITEMS = 10;

const serverItemPaths = ['name', 'server.name', 'server.service.name'];
const sensorPaths = ['name', 'device.name', 'device.server.name', 'device.server.service.name'];

/** Gives the recent and the frequent list. Without a sort type, what was used last, or most, comes first. */
const listUsed = <Item>(
  getItems: (getUsed: typeof HistoryStore.recentlyUsedItems) => readonly Item[],
  sortPaths: readonly string[],
) => {
  const sortFirst = (items: readonly Item[], sort?: ListSortType) =>
    sortItems(items.slice(0, MAX_ITEMS), sortPaths, sort);
  return [
    (sort?: ListSortType) => sortFirst(getItems(HistoryStore.recentlyUsedItems), sort),
    (sort?: ListSortType) => sortFirst(getItems(HistoryStore.mostUsedItems), sort),
  ] as const;
};

// A filter needs all that was used, since it may leave out any of it.
export const [recentCameras, frequentCameras] = listUsed(
  (getUsed) => getUsed('camera', MAX_ITEMS),
  serverItemPaths,
);
export const [recentSensors, frequentSensors] = listUsed(
  (getUsed) => getUsed('sensor', MAX_ITEMS),
  sensorPaths,
);
export const [recentIntrusions, frequentIntrusions] = listUsed(
  (getUsed) => getUsed('sensor').filter(isIntrusion),
  sensorPaths,
);
export const [recentDoors, frequentDoors] = listUsed((getUsed) => findDoors(getUsed('sensor')), sensorPaths);
export const [recentAudioDevices, frequentAudioDevices] = listUsed(
  (getUsed) => getUsed('audioDevice', MAX_ITEMS),
  serverItemPaths,
);
export const [recentEventMonitoringProfiles, frequentEventMonitoringProfiles] = listUsed(
  (getUsed) => getUsed('eventMonitorProfile', MAX_ITEMS),
  ['name', 'description', 'type'],
);
export const [recentGroupedTours, frequentGroupedTours] = listUsed(
  (getUsed) => getUsed('tour', MAX_ITEMS).map((item) => ({ item, service: item.service })),
  ['item.name', 'service.name'],
);
export const [recentGroupedViews, frequentGroupedViews] = listUsed(
  (getUsed) =>
    getUsed(['clientView', 'view'], MAX_ITEMS).map((item) => ({ item, service: getViewServiceKey(item) })),
  ['item.name', 'service'],
);
export const [recentSoftTriggers, frequentSoftTriggers] = listUsed(
  (getUsed) => getUsed('softTrigger', MAX_ITEMS),
  ['name', 'id'],
);
export const [recentServers, frequentServers] = listUsed(
  (getUsed) => getUsed('server', MAX_ITEMS),
  ['name', 'service.name', 'id'],
);
export const [recentServices, frequentServices] = listUsed(
  (getUsed) => getUsed('service', MAX_ITEMS),
  ['name'],
);

export const recentPresets = (camera: Camera): KZWEB2.PtzPreset[] =>
  findPresets(camera, HistoryStore.recentlyUsedItems);
export const frequentPresets = (camera: Camera): KZWEB2.PtzPreset[] =>
  findPresets(camera, HistoryStore.mostUsedItems);

/** The cameras of the live page, each once. */
export function liveCameras(sort?: ListSortType): Camera[] {
  const cameras = PanelStore.getCamerasArray(PanelGroupTypes.live).map(toListedCamera);
  return sortItems(
    uniqBy(cameras, ({ key }) => key),
    ['name', 'server', 'service'],
    sort,
  );
}

/**
 * The microphones that belong with the live cameras, and the one that is listened to.
 *
 * @param slots what the live page shows, as in the other lists
 */
export function liveAudioDevices(slots: readonly LiveCamera[], sort?: ListSortType): KZWEB2.AudioDevice[] {
  const associated = associatedItemsForPanelGroup(slots).filter((item) => item instanceof KZWEB2.AudioDevice);
  const active = PanelStore.getAudioInput(PanelGroupTypes.live) ?? [];
  return sortItems(uniqBy(associated.concat(active), getAudioDeviceKey), serverItemPaths, sort);
}

export const liveDoors = (slots: readonly LiveCamera[]): Sensor[] =>
  findDoors(associatedSensorsForPanelGroup(slots));

export const liveIntrusions = (slots: readonly LiveCamera[]): Sensor[] =>
  associatedSensorsForPanelGroup(slots).filter(isIntrusion);

/** The active profile, if there is one. */
export function liveEventMonitoringProfiles(): KZWEB2.EventMonitorProfile[] {
  const active = EventMonitoringStore.getActiveProfile();
  return active ? [active] : [];
}

const isIntrusion = (sensor: Sensor) => sensorIsPartition(sensor) || sensorIsZone(sensor);

/** The doors that sensors belong to, each once. */
function findDoors(sensors: readonly Sensor[]): Sensor[] {
  return uniq(sensors.filter(sensorIsAccessControl).flatMap((sensor) => findDoor(sensor) ?? []));
}

function findDoor(sensor: Sensor): Sensor | undefined {
  // A device may report sensors that contain each other.
  const passed = new Set<Sensor>();
  let next: Sensor | undefined = sensor;
  while (next && !passed.has(next)) {
    if (sensorIsDoor(next, SecurityIntegrationsStore.getAllSensors())) return next;
    passed.add(next);
    next = SecurityIntegrationsStore.findParentSensor(next);
  }
  return undefined;
}

/** The key of the web service that a view comes from; empty for a view that is kept on this device. */
function getViewServiceKey(view: KZWEB2.View | ClientView): string {
  const items = view instanceof KZWEB2.View ? view.items : [];
  const server = items.find(({ serverInstance }) => serverInstance)?.serverInstance;
  return server ? getServiceKey(server.service) : '';
}

function findPresets(asked: Camera, getUsed: typeof HistoryStore.recentlyUsedItems): KZWEB2.PtzPreset[] {
  const key = getListedKey(asked);
  return getUsed('ptzPreset')
    .filter(({ camera }) => camera.key === key)
    .slice(0, MAX_ITEMS)
    .map(({ preset }) => preset);
}

/** A list knows a digital-PTZ view by the camera of which it shows a part. */
function toListedCamera(camera: Camera): Camera {
  const source = recorderCameraOf(camera);
  return source && source.sourceCamera !== source ? toCamera(source.sourceCamera) : camera;
}

function associatedItemsForPanelGroup(slots: readonly LiveCamera[]): AssociatedItem[] {
  const sources = slots.flatMap(({ camera }) => recorderCameraOf(camera) ?? []);
  return uniq(
    sources.flatMap((source) => AssociationStore.getInstanceItems(AssociationStore.getAssociation(source))),
  );
}

const associatedSensorsForPanelGroup = (slots: readonly LiveCamera[]) =>
  associatedItemsForPanelGroup(slots).filter(
    (item) => item instanceof KZWEB2.SecurityIntegrationsDeviceSensor,
  );
