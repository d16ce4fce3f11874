import { SystemConfig, SystemHardwareInfo } from '../admin/SystemConfig';
import { accessLevelType } from '../head/permissionTables';
import { urls } from '../head/urls';
import { type Callback, call, listOf } from '../request/call';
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

export type UsageReply = {
  username?: string;
  level?: number;
  address?: string;
  streams?: number;
  audit?: boolean;
  instanceName?: string;
};

export const readUsage = (reply: UsageReply): SystemUsageInfo => {
  const { username, level, address, streams, audit, instanceName } = reply;
  return new SystemUsageInfo(username, level, address, streams, audit, instanceName);
};

export function getSystemUsageInfo(server: Server, callback: Callback<[users: SystemUsageInfo[]]>): void {
  const request = { path: urls.serverUsers, data: { s: server.sessionId } };
  const read = ({ users }: { users?: UsageReply[] }): [SystemUsageInfo[]] => [listOf(users).map(readUsage)];
  call(server.service, request, callback, read, { content: 'users' });
}

export type PluginReply = {
  name?: string;
  filename?: string;
  version?: string;
  isOpen?: boolean;
  openCode?: number;
};

export const readPlugin = ({ name, filename, version, isOpen, openCode }: PluginReply): SystemPluginInfo =>
  new SystemPluginInfo(name, filename, version, isOpen, openCode);

export function getSystemPluginInfo(server: Server, callback: Callback<[plugins: SystemPluginInfo[]]>): void {
  const request = { path: urls.serverPlugins, data: { s: server.sessionId } };
  const read = ({ plugins }: { plugins?: PluginReply[] }): [SystemPluginInfo[]] => [
    listOf(plugins).map(readPlugin),
  ];
  call(server.service, request, callback, read, { content: 'plugins' });
}

type SystemReply = {
  systemName?: string;
  utf8Enabled?: boolean;
  serialNumber?: string;
  modelNumber?: string;
  motherboard?: string;
  bios?: string;
  processor?: string;
  totalMemory?: string | number;
  os?: string;
  runningSince?: string;
};

export function getSystemInformation(server: Server, callback: Callback<[system: SystemConfig]>): void {
  const request = { path: urls.systemInfo, data: { s: server.sessionId } };
  const read = (reply: SystemReply): [SystemConfig] => {
    const hardware = new SystemHardwareInfo(
      reply.serialNumber,
      reply.modelNumber,
      reply.motherboard,
      reply.bios,
      reply.processor,
      reply.totalMemory,
      reply.os,
      reply.runningSince,
    );
    return [new SystemConfig(server, reply.systemName, hardware, reply.utf8Enabled)];
  };
  call(server.service, request, callback, read, { content: 'systemName' });
}
