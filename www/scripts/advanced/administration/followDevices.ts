import type { DeviceConfig } from '../../api-v2/admin/DeviceConfig';
import { pubSubTopic } from '../../api-v2/head/channelTypes';
import type { Server } from '../../api-v2/Server';
import { publish, subscribe } from '../core/bus';
import { mode } from '../core/types';
import { findServerFromId, getSystem } from '../state/queries';
import { SubscriptionManager } from '../systems/SubscriptionManager';
import { listsOf } from '../systems/systemLists';

/**
 * Follows the devices of the system that the open page is about. They are long lists, which only whoever works on a system has to
 * see at once: those of the others are renewed now and then.
 */
export function followDevices(): void {
  const subscriptions = new SubscriptionManager();
  const { devices: topic } = pubSubTopic;
  let followed: Server | undefined;

  const begin = () => {
    const server = followed;
    if (!server || !getSystem(server.id)?.loaded || subscriptions.hasSubscriptions(server, topic)) return;
    subscriptions.subscribeFn(topic, server, (_subscription, listed: DeviceConfig[]) =>
      mergeDevices(server, listed),
    );
  };
  const follow = (id?: string) => {
    const server = id === undefined ? undefined : findServerFromId(id);
    if (followed && followed !== server) subscriptions.unsubscribeFn(followed);
    followed = server;
    begin();
  };
  subscribe('loadConfigPage', (_name, id) => follow(id));
  subscribe('modeChange', (opened) => opened !== mode.configuration && follow());
  subscribe('serverLoaded', begin);
}

/** The system may tell the same again and again. */
function mergeDevices({ id }: Server, listed: readonly DeviceConfig[]): void {
  const system = getSystem(id);
  if (!system?.loaded) return;
  const { devices } = listsOf(system);
  const before = describeDevices(system.devices);
  const told = devices.recognize(listed);
  const isWhole = system.devices.every((device) => told.includes(device));
  if (!isWhole) void devices.join(); // which knows when to believe that something has gone
  const merged = isWhole ? told : system.devices;
  if (describeDevices(merged) === before) return;
  system.devices = merged;
  publish('deviceListRetrieved', system.devices, system.server);
}

const describeDevices = (devices: readonly DeviceConfig[]): string =>
  JSON.stringify(devices.map((device) => ({ ...device, server: undefined })));
