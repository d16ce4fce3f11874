/*
 * Manages the accounts by which remote servers connect to the web service, and the listener they
 * connect to. The accounts share one path, where the method decides between listing, adding,
 * changing and deleting; the listener has a path of its own. Replies pass through
 * `remoteServerRecord` and `readRemoteServer`, and requests through `writeRemoteServer`. Changes
 * hand the caller's own object back after the `restart` result, once the reply has confirmed them.
 */
import {
  ServiceRemoteServerConfiguration,
  ServiceRemoteServerSettingsConfiguration,
} from '../admin/ServerConnection';
import type { Change, ServiceConfig } from '../admin/ServiceConfig';
import { urls } from '../head/urls';
import type { Callback } from '../request/call';
import { flagOf, numberOf, type Read, readList, recordOf, textOf } from '../request/reading';
import { accountMembers, writeAccounts } from './accounts';
import { configCall, configChange } from './configCall';

const path = urls.serviceConfigRemoteServers;

const remoteServerRecord = recordOf({ ...accountMembers, identifier: textOf });

/**
 * The arguments go by position, so their order must match the constructor. The false in the middle
 * is fixed and doesn't come from the reply.
 */
const readRemoteServer = (server: Read<typeof remoteServerRecord>): ServiceRemoteServerConfiguration =>
  new ServiceRemoteServerConfiguration(
    server.id,
    server.identifier,
    server.timeout,
    server.passthrough,
    server.user,
    server.password,
    false,
    server.powerUser,
    server.powerUserUsername,
    server.powerUserPassword,
    server.friendlyName,
  );

/**
 * Leaves out `id` and `friendlyName`. The calls that need the id add it themselves, and a changed
 * friendly name isn't sent.
 */
const writeRemoteServer = (server: ServiceRemoteServerConfiguration) => ({
  identifier: server.identifier,
  ...writeAccounts(server),
});

export function getRemoteServers(
  config: ServiceConfig,
  callback: Callback<[servers: ServiceRemoteServerConfiguration[]]>,
): void {
  configCall(config, { path }, callback, (reply) => [
    readList(reply, 'remoteServers', remoteServerRecord).map(readRemoteServer),
  ]);
}

export function addRemoteServer(
  config: ServiceConfig,
  callback: Change<ServiceRemoteServerConfiguration>,
  server: ServiceRemoteServerConfiguration,
): void {
  const request = { path, method: 'POST', data: writeRemoteServer(server) } as const;
  configChange(config, request, callback, ({ id }) => {
    // Writes the new id into the caller's object, so that it can be passed on to update or delete.
    // If the reply has id 12, it becomes 12; without a number there, the old value stays.
    server.id = numberOf(id) ?? server.id;
    return [server];
  });
}

export function updateRemoteServer(
  config: ServiceConfig,
  callback: Change<ServiceRemoteServerConfiguration>,
  server: ServiceRemoteServerConfiguration,
): void {
  // The id tells which account is meant, so the server must come from the list or have been added
  // before.
  const data = { id: server.id, ...writeRemoteServer(server) };
  configChange(config, { path, method: 'PUT', data }, callback, () => [server]);
}

export function deleteRemoteServer(
  config: ServiceConfig,
  callback: Change<ServiceRemoteServerConfiguration>,
  server: ServiceRemoteServerConfiguration,
): void {
  // The id alone is enough here; the rest of the object only goes back to the callback.
  configChange(config, { path, method: 'DELETE', data: { id: server.id } }, callback, () => [server]);
}

export function getRemoteServersSettings(
  config: ServiceConfig,
  callback: Callback<[settings: ServiceRemoteServerSettingsConfiguration]>,
): void {
  const request = { path: urls.serviceConfigRemoteServersListener };
  configCall(config, request, callback, ({ enabled, port }) => [
    new ServiceRemoteServerSettingsConfiguration(flagOf(enabled), numberOf(port)),
  ]);
}

export function setRemoteServersSettings(
  config: ServiceConfig,
  callback: Change<ServiceRemoteServerSettingsConfiguration>,
  settings: ServiceRemoteServerSettingsConfiguration,
): void {
  const { enabled, port } = settings;
  // Hides the path of the accounts within this function, so the change goes to the listener.
  const path = urls.serviceConfigRemoteServersListener;
  configChange(config, { path, method: 'POST', data: { enabled, port } }, callback, () => [settings]);
}
