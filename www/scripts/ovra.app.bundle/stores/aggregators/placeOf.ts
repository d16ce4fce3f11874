import { uniqBy } from 'es-toolkit';
import * as KZWEB2 from '../../../api-v2';
import { groupBy } from '../../../api-v2/util/groupBy';
import type { FolderTree } from '../../libs/FolderTree';
import type { Filed } from '../../libs/KZWEB2FolderUtil';
import { serviceKeyFromServerKey } from '../../types/StoreUtils';
import AudioDeviceStore from '../AudioDeviceStore';
import CameraStore from '../CameraStore';
import SecurityIntegrationsStore from '../SecurityIntegrationsStore';
import ServerStore from '../ServerStore';
import ServiceStore from '../ServiceStore';
import SoftTriggerStore from '../SoftTriggerStore';
import { follow } from './follow';

type Placed = KZWEB2.SecurityIntegrationsDeviceSensor | { readonly server: KZWEB2.Server };

/** Where something belongs: the names of its web service and its recorder, and that of the device of a sensor. */
export const placeOf = (item: Placed): readonly string[] => {
  if (item instanceof KZWEB2.SecurityIntegrationsDeviceSensor)
    return [...placeOf(item.device), follow(item.device).name];
  return [follow(item.server.service).name, follow(item.server).name];
};

/** What sites that were set up alike name alike. */
export type NamedItem =
  | KZWEB2.Camera
  | KZWEB2.AudioDevice
  | KZWEB2.Trigger
  | KZWEB2.SecurityIntegrationsDevice
  | KZWEB2.SecurityIntegrationsDeviceSensor;

/**
 * The name of an item. If there are some of its kind and name in other places, it begins with what tells this place from them: where
 * there is little room, the end is cut off.
 */
export const nameInPlace = (item: NamedItem): string => [...findTellingPlace(item), item.name].join(' - ');

/** The parts of its place that tell an item from others of its name; none where it is the only one. */
export function findTellingPlace(item: NamedItem): readonly string[] {
  const server = findRecorder(item);
  const namesakes = indexNames(listKind(item)).get(item.name) ?? [];
  const places = namesakes.filter((other) => !isListedTwice(server, findRecorder(other))).map(placeOf);
  return findTellingParts(placeOf(item), places);
}

const findTellingParts = (own: readonly string[], places: readonly (readonly (string | undefined)[])[]) =>
  own.filter((part, index) => places.some((place) => place[index] !== part));

/**
 * Whose a view or a tour is, where others have something different by that name, or may have: of several web services, one that is away may
 * be the one that is meant.
 */
export function nameOwner<Item extends Filed>(item: Item, tree: FolderTree<Item>): string {
  const findPlace = (filed: Item) => {
    const server = ServerStore.getServerByKey(tree.getOwnerKeys(filed)[0] ?? '');
    return server ? placeOf({ server }) : [];
  };
  const own = findPlace(item);
  const isOfOneService = uniqBy(tree.getOwnerKeys(item), serviceKeyFromServerKey).length === 1;
  const others = isOfOneService ? ServiceStore.getEnabledServices().map(({ name }) => [name, own[1]]) : [];
  return findTellingParts(own, [...tree.getNamesakes(item).map(findPlace), ...others]).join(' - ');
}

export const findRecorder = (item: NamedItem): KZWEB2.Server =>
  (item instanceof KZWEB2.SecurityIntegrationsDeviceSensor ? item.device : item).server;

/** Whether two entries are one recorder, which two web services list. */
const isListedTwice = (one: KZWEB2.Server, other: KZWEB2.Server): boolean =>
  one !== other && one.macAddress !== undefined && one.macAddress === other.macAddress;

/** The items of one kind on every recorder: mostly the very same list until one of them has changed. */
function listKind(item: NamedItem): readonly NamedItem[] {
  if (item instanceof KZWEB2.Camera) return CameraStore.getAllSourceCameras();
  if (item instanceof KZWEB2.AudioDevice) return AudioDeviceStore.getAllAudioDevices();
  if (item instanceof KZWEB2.Trigger) return SoftTriggerStore.getAllTriggers();
  return item instanceof KZWEB2.SecurityIntegrationsDevice
    ? SecurityIntegrationsStore.getAllDevices()
    : SecurityIntegrationsStore.getAllSensors();
}

const indexes = new WeakMap<readonly NamedItem[], ReadonlyMap<string, readonly NamedItem[]>>();

/** By name, one item for each place that has some: a large site has thousands of cameras, and each event asks for a name. */
function indexNames(items: readonly NamedItem[]): ReadonlyMap<string, readonly NamedItem[]> {
  const known = indexes.get(items);
  if (known) return known;
  const groups = [...groupBy(items, ({ name }) => name)];
  const index = new Map(groups.map(([name, namesakes]) => [name, uniqBy(namesakes, findOwner)]));
  indexes.set(items, index);
  return index;
}

const findOwner = (item: NamedItem) =>
  item instanceof KZWEB2.SecurityIntegrationsDeviceSensor ? item.device : item.server;
