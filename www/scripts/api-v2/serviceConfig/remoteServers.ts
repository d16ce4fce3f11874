import {
  ServiceRemoteServerConfiguration,
  ServiceRemoteServerSettingsConfiguration,
} from '../admin/ServerConnection';
import type { Change, ServiceConfig } from '../admin/ServiceConfig';
import { urls } from '../head/urls';
import { type Callback, listOf } from '../request/call';
import { type AccountsReply, writeAccounts } from './accounts';
import { configCall, configChange } from './configCall';

const path = urls.serviceConfigRemoteServers;

type RemoteServerReply = AccountsReply & { identifier?: string; friendlyName?: string };

const readRemoteServer = (server: RemoteServerReply): ServiceRemoteServerConfiguration =>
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

const writeRemoteServer = (server: ServiceRemoteServerConfiguration) => ({
  identifier: server.identifier,
  ...writeAccounts(server),
});

export function getRemoteServers(
  config: ServiceConfig,
  callback: Callback<[servers: ServiceRemoteServerConfiguration[]]>,
): void {
  type Reply = { remoteServers?: RemoteServerReply[] };
  configCall(config, { path }, callback, ({ remoteServers }: Reply) => [
    listOf(remoteServers).map(readRemoteServer),
  ]);
}

export function addRemoteServer(
  config: ServiceConfig,
  callback: Change<ServiceRemoteServerConfiguration>,
  server: ServiceRemoteServerConfiguration,
): void {
  const request = { path, method: 'POST', data: writeRemoteServer(server) } as const;
  configChange(config, request, callback, ({ id }: { id?: number }) => {
    server.id = id ?? server.id;
    return [server];
  });
}

export function updateRemoteServer(
  config: ServiceConfig,
  callback: Change<ServiceRemoteServerConfiguration>,
  server: ServiceRemoteServerConfiguration,
): void {
  const data = { id: server.id, ...writeRemoteServer(server) };
  configChange(config, { path, method: 'PUT', data }, callback, () => [server]);
}

export function deleteRemoteServer(
  config: ServiceConfig,
  callback: Change<ServiceRemoteServerConfiguration>,
  server: ServiceRemoteServerConfiguration,
): void {
  configChange(config, { path, method: 'DELETE', data: { id: server.id } }, callback, () => [server]);
}

export function getRemoteServersSettings(
  config: ServiceConfig,
  callback: Callback<[settings: ServiceRemoteServerSettingsConfiguration]>,
): void {
  type Reply = { enabled?: boolean; port?: number };
  const request = { path: urls.serviceConfigRemoteServersListener };
  configCall(config, request, callback, ({ enabled, port }: Reply) => [
    new ServiceRemoteServerSettingsConfiguration(enabled, port),
  ]);
}

export function setRemoteServersSettings(
  config: ServiceConfig,
  callback: Change<ServiceRemoteServerSettingsConfiguration>,
  settings: ServiceRemoteServerSettingsConfiguration,
): void {
  const { enabled, port } = settings;
  const path = urls.serviceConfigRemoteServersListener;
  configChange(config, { path, method: 'POST', data: { enabled, port } }, callback, () => [settings]);
}
