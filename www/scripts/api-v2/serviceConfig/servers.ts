/*
 * Reads and changes the list of recorder connections that the web service keeps. All four
 * operations share one path and differ in method and body: reads go through `configCall`, changes
 * through `configChange`, which also hands the restart flag to the callback. Replies are turned
 * into `ServiceServerConfiguration` objects, while changes give the caller's own object back.
 */
import { ServiceServerConfiguration } from '../admin/ServerConnection';
import type { Change, ServerChange, ServiceConfig } from '../admin/ServiceConfig';
import { urls } from '../head/urls';
import type { Callback } from '../request/call';
import { numberOf, type Read, readList, recordOf, type Sent, textOf } from '../request/reading';
import { accountMembers, writeAccounts } from './accounts';
import { configCall, configChange } from './configCall';

const path = urls.serviceConfigServers;

export const serverRecord = recordOf({
  ...accountMembers,
  address: textOf,
  port: numberOf,
  status: recordOf({ passthrough: textOf, powerUser: textOf }),
});

/**
 * The constructor takes its values by position, so the order here matters. The fixed `false` is
 * `autopopulate`, which is not read from the reply.
 */
export const readServer = (server: Read<typeof serverRecord>): ServiceServerConfiguration =>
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
  configCall(config, { path }, callback, (reply) => [
    readList(reply, 'servers', serverRecord).map(readServer),
  ]);
}

/** What has become of the two accounts. */
const readStatuses = ({ passthroughStatus, powerUserStatus }: Sent) =>
  [textOf(passthroughStatus), textOf(powerUserStatus)] as const;

/**
 * The body common to adding and updating. The id stays out, since a new connection has none to
 * send.
 */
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
  configChange(config, request, callback, (reply) => {
    // Writes the new id into the caller's object, so it can be updated or deleted right away: 0
    // becomes 9 for a reply with `id: 9`. A reply without a number leaves the id alone.
    server.id = numberOf(reply.id) ?? server.id;
    return [server, ...readStatuses(reply)];
  });
}

export function updateServer(
  config: ServiceConfig,
  callback: ServerChange,
  server: ServiceServerConfiguration,
): void {
  const request = { path, method: 'PUT', data: { id: server.id, ...writeServer(server) } } as const;
  configChange(config, request, callback, (reply) => [server, ...readStatuses(reply)]);
}

export function deleteServer(
  config: ServiceConfig,
  callback: Change<ServiceServerConfiguration>,
  server: ServiceServerConfiguration,
): void {
  configChange(config, { path, method: 'DELETE', data: { id: server.id } }, callback, () => [server]);
}
