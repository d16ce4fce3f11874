import { ServiceServerConfiguration } from '../admin/ServerConnection';
import type { Change, ServerChange, ServiceConfig } from '../admin/ServiceConfig';
import { urls } from '../head/urls';
import { type Callback, listOf } from '../request/call';
import { type AccountsReply, writeAccounts } from './accounts';
import { configCall, configChange } from './configCall';

const path = urls.serviceConfigServers;

export type ServerReply = AccountsReply & {
  address?: string;
  port?: number;
  friendlyName?: string;
  status?: { passthrough?: string; powerUser?: string } | null;
};

export const readServer = (server: ServerReply): ServiceServerConfiguration =>
  new ServiceServerConfiguration(
    server.id,
    server.address,
    server.port,
    server.timeout,
    server.passthrough,
    server.user,
    server.password,
    false,
    server.powerUser,
    server.powerUserUsername,
    server.powerUserPassword,
    server.friendlyName,
    server.status,
  );

export function getServers(
  config: ServiceConfig,
  callback: Callback<[servers: ServiceServerConfiguration[]]>,
): void {
  const read = ({ servers }: { servers?: ServerReply[] }): [ServiceServerConfiguration[]] => [
    listOf(servers).map(readServer),
  ];
  configCall(config, { path }, callback, read);
}

type AddedReply = { id?: number; passthroughStatus?: string; powerUserStatus?: string };

const writeServer = (server: ServiceServerConfiguration) => ({
  address: server.address,
  port: server.port,
  ...writeAccounts(server),
});

export function addServer(
  config: ServiceConfig,
  callback: ServerChange,
  server: ServiceServerConfiguration,
): void {
  const request = { path, method: 'POST', data: writeServer(server) } as const;
  configChange(config, request, callback, ({ id, passthroughStatus, powerUserStatus }: AddedReply) => {
    server.id = id ?? server.id;
    return [server, passthroughStatus, powerUserStatus];
  });
}

export function updateServer(
  config: ServiceConfig,
  callback: ServerChange,
  server: ServiceServerConfiguration,
): void {
  const request = { path, method: 'PUT', data: { id: server.id, ...writeServer(server) } } as const;
  configChange(config, request, callback, ({ passthroughStatus, powerUserStatus }: AddedReply) => [
    server,
    passthroughStatus,
    powerUserStatus,
  ]);
}

export function deleteServer(
  config: ServiceConfig,
  callback: Change<ServiceServerConfiguration>,
  server: ServiceServerConfiguration,
): void {
  configChange(config, { path, method: 'DELETE', data: { id: server.id } }, callback, () => [server]);
}
