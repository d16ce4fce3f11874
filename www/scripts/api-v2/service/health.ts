import {
  ServerHealth,
  ServerHealthStreamInfo,
  ServiceHealth,
  ServiceHealthOsInfo,
  ServiceHealthProcessInfo,
  ServiceHealthStreamInfo,
  ServiceHealthSystemInfo,
  ServiceHealthVersionInfo,
} from '../admin/ServiceHealth';
import { urls } from '../head/urls';
import { type Callback, call, listOf } from '../request/call';
import type { Service } from '../Service';

type StreamsReply = { compressed?: number; uncompressed?: number };

type ServerReply = {
  serverID?: number;
  serverAddress?: string;
  liveConnections?: number;
  searchConnections?: number;
  passthroughError?: number;
  users?: string[];
  streams?: StreamsReply;
};

/** Web services of different ages tell different parts. */
type HealthReply = {
  uptime?: number;
  servers?: ServerReply[];
  streams?: StreamsReply;
  version?: { service?: string; kzapi?: string; webServer?: string };
  os?: {
    system?: string;
    release?: string;
    version?: string;
    machine?: string;
    processor?: string;
    node?: string;
  };
  processes?: { name?: string; cpu?: number; ram?: number; serverId?: number }[];
  system?: { cores?: number; memory?: { total?: number; available?: number }; cpu?: number };
};

export function getHealth(service: Service, callback: Callback<[health: ServiceHealth]>): void {
  const { authToken } = service.config;
  const request = { path: urls.health, data: authToken ? { auth: authToken } : {} };
  call(service, request, callback, (reply: HealthReply) => [readHealth(reply)]);
}

function readHealth({
  uptime,
  servers,
  version,
  os,
  processes,
  system,
  streams,
}: HealthReply): ServiceHealth {
  return new ServiceHealth(
    uptime,
    listOf(servers).map(readServer),
    version && new ServiceHealthVersionInfo(version.service, version.kzapi, version.webServer),
    os && new ServiceHealthOsInfo(os.system, os.release, os.version, os.machine, os.processor, os.node),
    listOf(processes).map(
      ({ name, cpu, ram, serverId }) => new ServiceHealthProcessInfo(name, cpu, ram, serverId),
    ),
    system &&
      new ServiceHealthSystemInfo(system.cores, system.memory?.total, system.memory?.available, system.cpu),
    streams && new ServiceHealthStreamInfo(streams.compressed, streams.uncompressed),
  );
}

function readServer({ serverID, streams, ...server }: ServerReply): ServerHealth {
  return new ServerHealth(
    serverID,
    server.serverAddress,
    server.liveConnections,
    server.searchConnections,
    server.passthroughError,
    server.users,
    streams && new ServerHealthStreamInfo(serverID, streams.compressed, streams.uncompressed),
  );
}
