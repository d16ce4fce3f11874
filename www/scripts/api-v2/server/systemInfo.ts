import { SystemConfig, SystemHardwareInfo } from '../admin/SystemConfig';
import { accessLevelType } from '../head/permissionTables';
import { urls } from '../head/urls';
import { ask, type Callback } from '../request/call';
import {
  flagOf,
  numberOf,
  type Read,
  type Reader,
  readList,
  recordOf,
  type Sent,
  textOf,
} from '../request/reading';
import type { Server } from '../Server';

/** One user who is connected to a recorder. */
export class SystemUsageInfo {
  /**
   * @param streams how many streams the user is watching
   * @param audit whether the recorder keeps a record of what the user's client does
   */
  constructor(
    readonly username = '',
    readonly level: number = accessLevelType.unknown,
    readonly address = '',
    readonly streams = 0,
    readonly audit = false,
    readonly instanceName = '',
  ) {}
}

/** One plugin of a recorder. */
export class SystemPluginInfo {
  /** What came of opening the plugin; 0 while it is open. */
  readonly errorCode: number;

  /** @param status whether the plugin is open */
  constructor(
    readonly name = '',
    readonly filename = '',
    readonly version = '',
    readonly status = false,
    errorCode = -1,
  ) {
    this.errorCode = status ? 0 : errorCode;
  }
}

export const usageRecord = recordOf({
  username: textOf,
  level: numberOf,
  address: textOf,
  streams: numberOf,
  audit: flagOf,
  instanceName: textOf,
});

export const readUsage = (usage: Read<typeof usageRecord>): SystemUsageInfo => {
  const { username, level, address, streams, audit, instanceName } = usage;
  return new SystemUsageInfo(username, level, address, streams, audit, instanceName);
};

export function getSystemUsageInfo(server: Server, callback: Callback<[users: SystemUsageInfo[]]>): void {
  const request = { path: urls.serverUsers, data: { s: server.sessionId } };
  const read = (reply: Sent): [SystemUsageInfo[]] => [readList(reply, 'users', usageRecord).map(readUsage)];
  ask(server.service, request, callback, read, { content: 'users' });
}

export const pluginRecord = recordOf({
  name: textOf,
  filename: textOf,
  version: textOf,
  isOpen: flagOf,
  openCode: numberOf,
});

export const readPlugin = (plugin: Read<typeof pluginRecord>): SystemPluginInfo => {
  const { name, filename, version, isOpen, openCode } = plugin;
  return new SystemPluginInfo(name, filename, version, isOpen, openCode);
};

export function getSystemPluginInfo(server: Server, callback: Callback<[plugins: SystemPluginInfo[]]>): void {
  const request = { path: urls.serverPlugins, data: { s: server.sessionId } };
  const read = (reply: Sent): [SystemPluginInfo[]] => [
    readList(reply, 'plugins', pluginRecord).map(readPlugin),
  ];
  ask(server.service, request, callback, read, { content: 'plugins' });
}

/** A text or a number, in the form in which it has come. */
const asSent: Reader<string | number> = (sent) =>
  typeof sent === 'string' || typeof sent === 'number' ? sent : undefined;

export function getSystemInformation(server: Server, callback: Callback<[system: SystemConfig]>): void {
  const request = { path: urls.systemInfo, data: { s: server.sessionId } };
  const read = (reply: Sent): [SystemConfig] => {
    const hardware = new SystemHardwareInfo(
      textOf(reply.serialNumber),
      textOf(reply.modelNumber),
      textOf(reply.motherboard),
      textOf(reply.bios),
      textOf(reply.processor),
      asSent(reply.totalMemory),
      textOf(reply.os),
      asSent(reply.runningSince),
    );
    return [new SystemConfig(server, textOf(reply.systemName), hardware, flagOf(reply.utf8Enabled))];
  };
  ask(server.service, request, callback, read, { content: 'systemName' });
}
